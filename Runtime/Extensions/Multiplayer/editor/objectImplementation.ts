import type { CoreLibrary } from '@core/initialize';
import type { BehaviorJsImplementation } from '@core/library';
import { withPropertyTable } from '@core/tables/propertyTable';
import type { Translate } from '../../JsExtension';
import { objectProperties } from '../internal/objectProperties';

/** The host is stored as player 0, and shown by its name. */
export function makeObjectImplementation(vn: CoreLibrary, translate: Translate): BehaviorJsImplementation {
  const implementation = withPropertyTable(
    new vn.BehaviorJsImplementation(),
    vn,
    objectProperties,
    translate,
  );
  const { getProperties } = implementation;
  implementation.getProperties = (content) => {
    const properties = getProperties!.call(implementation, content);
    const owner = properties.getOrCreate('playerNumber');
    if (owner.getValue() === '0') owner.setValue('Host');
    return properties;
  };
  return implementation;
}
