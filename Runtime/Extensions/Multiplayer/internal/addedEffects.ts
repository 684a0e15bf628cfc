/** Each effect takes time in every frame: what others add to their instances must not hold up the game. */
import { type EffectList, perScene, type RuntimeObject } from '@runtime/engine';

/** Of all instances in a scene, besides the effects that they have from the editor. */
const mostAdded = 50;
const getReceivers = perScene(() => new Set<RuntimeObject>());

function countAdded({ data }: RuntimeObject, { effects }: EffectList): number {
  if (effects.length === 0) return 0;
  const declared = new Set(data.effects?.map(({ name, effectType }) => JSON.stringify([name, effectType])));
  return effects.filter(({ name, type }) => !declared.delete(JSON.stringify([name, type]))).length;
}

/** Whether an instance may have the effects that another player has sent. */
export function mayHaveEffects(object: RuntimeObject, sent: EffectList): boolean {
  const added = countAdded(object, sent);
  if (added <= countAdded(object, object.effects)) return true;
  const receivers = getReceivers(object.getScene());
  let total = added;
  for (const each of receivers) {
    if (each === object) continue;
    const count = each.wasDeleted() ? 0 : countAdded(each, each.effects);
    if (count === 0) receivers.delete(each);
    total += count;
  }
  if (total > mostAdded) return false;
  receivers.add(object);
  return true;
}
