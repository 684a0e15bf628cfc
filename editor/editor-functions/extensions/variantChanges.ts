/** Creates and deletes the named variants of a custom object. All entries are checked first. */
import type { EventsBasedObject, EventsBasedObjectVariant, Project } from '@core/library';
import type { ExtensionScope } from '@editor/extensions/edits/ExtensionScope';
import { copyVariant, followDefaultVariant, removeVariant } from '@editor/project/objects/variants';
import { generateUniqueName } from '@foundation/generateUniqueName';
import * as z from 'zod';
import { checkNoDialogIsLost } from '../model/changeLists';
import { asTool } from '../model/editorChanges';
import { quoteNames, refuse } from '../model/results';
import { getVariantNames } from '../scopes/resolveScope';
import { getRenameNotice, nameArgument, optionalText, type Report } from './extensionRules';

/**
 * `new_name` is part of the schema although it is refused: a strict object would reject the
 * unknown key before `planVariantChanges` could explain what to do instead.
 */
const variantChange = z.strictObject({
  variant_name: nameArgument,
  delete_this_variant: z.boolean().optional(),
  duplicated_from_variant_name: optionalText.describe(
    '"" copies the default variant. Without it, the new one has no instances.',
  ),
  new_name: optionalText.describe('Not supported: copy the variant, then delete the old one.'),
});

export const variantChangesArgument = z.array(variantChange).max(100).optional();

type PlannedChange = z.output<typeof variantChange> & { finalName: string };

/**
 * Plays the entries in order on a set of names, without touching the custom object, so a refusal
 * at the last entry leaves everything unchanged. Each entry sees the result of those before it:
 * with a variant "A", deleting "A" and then creating "A" gives the new one exactly that name.
 */
export function planVariantChanges(
  customObject: EventsBasedObject,
  entries: readonly z.output<typeof variantChange>[] = [],
): PlannedChange[] {
  const names = new Set(getVariantNames(customObject));
  return entries.map((entry) => {
    const { variant_name: name, duplicated_from_variant_name: source } = entry;
    // Built before this entry changes the set, so it lists the names as the earlier entries leave
    // them.
    const existing = `Existing variants: ${quoteNames([...names])}.`;
    if (entry.new_name !== undefined)
      refuse(
        'Renaming a variant is not supported yet: create a variant with `duplicated_from_variant_name` set to the old name, then delete the old one (the objects using it fall back to the default variant).',
      );
    if (entry.delete_this_variant) {
      if (!name)
        refuse(
          'The default variant cannot be deleted: it is the custom object itself. Pass the name of a named variant.',
        );
      // `delete` both tests and removes: it returns false for an unknown name, and also for a
      // variant that an earlier entry already deleted.
      if (!names.delete(name)) refuse(`Variant "${name}" not found: it cannot be deleted. ${existing}`);
      checkNoDialogIsLost(`variant "${name}"`);
      return { ...entry, finalName: name };
    }
    if (!name)
      refuse(
        '`variant_name` must be the name of the variant to create ("" is the default variant, which always exists).',
      );
    if (name.includes('::')) refuse(`A variant name cannot contain "::": rename "${name}".`);
    // An empty source means the default variant and needs no lookup. A source created by an
    // earlier entry is accepted under its final name; one deleted by an earlier entry is refused.
    if (source && !names.has(source))
      refuse(`Variant to duplicate not found: "${source}" ("" is the default variant). ${existing}`);
    // A name that is taken gets changed instead of refused. Adding the result to the set keeps two
    // new variants of the same call from sharing a name.
    const finalName = generateUniqueName(name, (each) => names.has(each));
    names.add(finalName);
    return { ...entry, finalName };
  });
}

/**
 * Must follow the order of the plan, since an entry may copy a variant that an earlier one
 * creates, or reuse a name that an earlier one frees. The scope must be that of a custom object.
 */
export function applyVariantChanges(
  scope: ExtensionScope,
  plan: readonly PlannedChange[],
  report: Report,
): void {
  const { project, eventsFunctionsExtension: extension } = scope;
  const customObject = scope.eventsBasedObject!;
  for (const change of plan) {
    const { finalName: variantName } = change;
    if (!change.delete_this_variant) {
      report.addChange(createVariant(project, customObject, change));
      report.addNote(getRenameNotice(change.variant_name, variantName));
      continue;
    }
    const type = { extension, eventsBasedObject: customObject };
    removeVariant(project, type, variantName, { ...asTool, refactors: true });
    report.addChange(
      `Deleted the variant "${variantName}": the objects using it are back on the default variant.`,
    );
  }
}

/**
 * The base layer is the one with an empty name. A variant that already has a layer, whatever its
 * name, is left alone.
 */
export function ensureBaseLayer({ layers }: EventsBasedObjectVariant): void {
  if (layers.getLayersCount() === 0) layers.insertNewLayer('', 0);
}

function createVariant(project: Project, customObject: EventsBasedObject, change: PlannedChange): string {
  const { finalName: name, duplicated_from_variant_name: source } = change;
  const { defaultVariant, variants } = customObject;
  // Using the count as the position puts the new variant after the existing ones.
  const variant = variants.insertNewVariant(name, variants.getVariantsCount());
  // Tests for undefined and not for an empty string, because "" asks for a copy of the default
  // variant, while no source at all asks for an empty one.
  if (source !== undefined) {
    copyVariant(project, source ? variants.getVariant(source) : defaultVariant, variant);
    return `Created the variant "${name}" as a copy of ${source ? `"${source}"` : 'the default variant'}.`;
  }
  // The names of the accessors are put together from the bound, as in
  // `setAreaMinX(getAreaMinX())`. The empty variant thus gets the same area as the default one,
  // though none of its instances.
  for (const bound of ['MinX', 'MinY', 'MinZ', 'MaxX', 'MaxY', 'MaxZ'] as const)
    variant[`setArea${bound}`](defaultVariant[`getArea${bound}`]());
  ensureBaseLayer(variant);
  followDefaultVariant(project, customObject);
  return `Created the empty variant "${name}".`;
}
