import { type PropertyDefault, readPropertyValues, type TableValues } from '@core/tables/propertyValues';
import type { BehaviorContent, BehaviorData } from '@core/tables/savedFormat';
import type { RuntimeObject } from '../objects/RuntimeObject';
import { RuntimeBehavior } from './RuntimeBehavior';

type ConfiguredBehaviorClass<Values, Changeable extends keyof Values> = new <
  Owner extends RuntimeObject = RuntimeObject,
>(
  owner: Owner,
  data: BehaviorData,
) => RuntimeBehavior<Owner> & { properties: Readonly<Values> & Pick<Values, Changeable> };

/**
 * Returns the base class of a behavior that shares its property table with its declaration. Only `changeable` properties
 * can change while a game runs, by events as by other players.
 */
export function ConfiguredBehavior<
  const Rows extends readonly PropertyDefault[],
  Changeable extends Rows[number]['name'] & keyof TableValues<Rows> = never,
>(rows: Rows, ...changeable: Changeable[]): ConfiguredBehaviorClass<TableValues<Rows>, Changeable> {
  return class<Owner extends RuntimeObject = RuntimeObject> extends RuntimeBehavior<Owner> {
    static readonly changeable = { properties: changeable };

    properties: TableValues<Rows>;

    constructor(owner: Owner, data: BehaviorData) {
      super(owner, data);
      this.properties = readPropertyValues(rows, data.content);
    }
    override onHotReloading(changed: BehaviorContent): void {
      this.properties = readPropertyValues(rows, { ...this.properties, ...changed });
    }
  };
}
