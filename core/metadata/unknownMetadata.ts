/*
 * Placeholder metadata for types that no extension declares: projects can use missing extensions. Callers detect it
 * with the `isBad...Metadata` checks of the metadata provider.
 */
import { BehaviorMetadata } from './BehaviorMetadata';
import { EffectMetadata } from './EffectMetadata';
import { ExpressionMetadata } from './ExpressionMetadata';
import { InstructionMetadata } from './InstructionMetadata';
import { laterParts } from './laterParts';
import { ObjectMetadata } from './ObjectMetadata';

function once<Metadata>(make: () => Metadata): () => Metadata {
  let made: Metadata | undefined;
  return () => {
    made ??= make();
    return made;
  };
}

export const unknownObject = once(() => new ObjectMetadata('', undefined));
export const unknownBehavior = once(
  () => new BehaviorMetadata('', laterParts.makeBehavior(), laterParts.makeSharedData()),
);
export const unknownEffect = once(() => new EffectMetadata());
export const unknownExpression = once(() => new ExpressionMetadata(''));
export const unknownInstruction = once(() => {
  const instruction = new InstructionMetadata('').setSentence('Unknown or unsupported instruction');
  instruction.isBuiltIn = true;
  return instruction;
});
