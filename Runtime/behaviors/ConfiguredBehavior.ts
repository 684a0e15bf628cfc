import { type PropertyDefault, readPropertyValues, type TableValues } from '@core/tables/propertyValues';
import type { BehaviorContent, BehaviorData } from '@core/tables/savedFormat';
import type { RuntimeObject } from '../objects/RuntimeObject';
import { RuntimeBehavior } from './RuntimeBehavior';

type ConfiguredBehaviorClass<Values> = new <Owner extends RuntimeObject = RuntimeObject>(
  owner: Owner,
  data: BehaviorData,
) => RuntimeBehavior<Owner> & { properties: Values };

/** Returns the base class of a behavior that shares its property table with its declaration. */
export function ConfiguredBehavior<Rows extends readonly PropertyDefault[]>(
  rows: Rows,
): ConfiguredBehaviorClass<TableValues<Rows>> {
  return class<Owner extends RuntimeObject = RuntimeObject> extends RuntimeBehavior<Owner> {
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
