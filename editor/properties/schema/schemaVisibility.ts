/*
 * Narrows a schema to one visibility and tells whether it holds changed values or anything to
 * show, descending into containers for the first two only.
 */
import {
  type FieldVisibility,
  isValueField,
  type PropertiesEditorField,
  type Schema,
} from './PropertiesEditorField';

/** Entries that aren't editable fields are kept for every visibility. */
export const filterSchemaByVisibility = <Instance>(
  schema: Schema<Instance>,
  visibility: FieldVisibility,
): Schema<Instance> =>
  schema.flatMap((entry): Schema<Instance> => {
    if ('children' in entry) {
      const children = filterSchemaByVisibility(entry.children, visibility);
      // The container is copied with its remaining children, so the given schema stays intact; one
      // left empty is dropped.
      return children.length > 0 ? [{ ...entry, children }] : [];
    }
    return !isValueField(entry) || !entry.setValue || (entry.visibility ?? 'basic') === visibility
      ? [entry]
      : [];
  });

export const hasSchemaNonDefaultValues = <Instance>(
  schema: Schema<Instance>,
  instances: readonly Instance[],
): boolean =>
  schema.some((entry) => {
    if ('children' in entry) return hasSchemaNonDefaultValues(entry.children, instances);
    // Without a default there is nothing to differ from, but 0, false and '' are defaults that
    // count.
    if (!isValueField(entry) || !entry.setValue || (entry.defaultValue ?? null) === null) return false;
    return instances.some((instance) => entry.getValue(instance) !== entry.defaultValue);
  });

export const isHiddenForLackOfChoice = <Instance>(entry: PropertiesEditorField<Instance>): boolean =>
  isValueField(entry) &&
  !!entry.isHiddenWhenOnlyOneChoice &&
  !!entry.getChoices &&
  entry.getChoices().length < 2;

/**
 * An empty schema has none, since `every` is true for it. A container counts as visible whatever
 * it holds.
 */
export const hasVisibleFields = <Instance>(schema: Schema<Instance>): boolean =>
  !schema.every(isHiddenForLackOfChoice);
