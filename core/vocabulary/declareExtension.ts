/*
 * Turns a declaration record into a PlatformExtension: its own details first, then events,
 * behaviors, objects and at last the free instructions. The inner functions share the one
 * extension through their closure. Behaviors, objects and the extension itself all end in
 * declareAll, which registers missing groups before it declares the sections. What differs is the
 * lead: object and behavior, the object alone, or nothing.
 */
import { translate } from '../binding/translation';
import type { InstructionsOwner } from '../metadata/InstructionsOwner';
import { ParameterOptions } from '../metadata/ParameterOptions';
import { PlatformExtension } from '../metadata/PlatformExtension';
import { Behavior } from '../model/behaviors/Behavior';
import { BehaviorJsImplementation } from '../model/behaviors/BehaviorJsImplementation';
import { BehaviorsSharedData } from '../model/behaviors/BehaviorsSharedData';
import { MapStringPropertyDescriptor } from '../properties/MapStringPropertyDescriptor';
import { MeasurementUnit } from '../properties/MeasurementUnit';
import { declareSections } from '../tables/declareSections';
import type { Parameters } from '../tables/parameters';
import { withPropertyTable } from '../tables/propertyTable';
import type { Section } from '../tables/sections';
import type { BehaviorDeclaration, ExtensionDeclaration, ObjectDeclaration } from './declarations';

export function declareExtension(declaration: ExtensionDeclaration): PlatformExtension {
  const { name, fullName, help, icon } = declaration;
  const extension = new PlatformExtension();
  extension.isBuiltIn = true;
  extension.hasPrefix = declaration.hasPrefix ?? false;
  extension
    .setExtensionInformation(name, fullName, help, '', 'MIT')
    .setShortDescription(help)
    .setCategory(declaration.category)
    .setExtensionHelpPath(declaration.helpPath ?? '')
    .setIconUrl(icon);
  // This group exists before any section is read, so a section whose group has the name of the
  // extension keeps this icon.
  extension.addInstructionOrExpressionGroupMetadata(fullName).setIcon(icon);

  for (const [type, event] of Object.entries(declaration.events ?? {}))
    extension.addEvent(type, event.name, event.help, '', event.icon);
  for (const [type, behavior] of Object.entries(declaration.behaviors ?? {})) declareBehavior(type, behavior);
  for (const [type, object] of Object.entries(declaration.objects ?? {})) declareObject(type, object);
  declareAll(extension, declaration.sections);
  return extension;

  function declareBehavior(type: string, behavior: BehaviorDeclaration): void {
    // A behavior with a property table gets an implementation built from that table; one without,
    // such as a capability, gets a plain Behavior.
    const metadata = extension.addBehavior(
      type,
      behavior.name,
      behavior.defaultName,
      behavior.help,
      '',
      behavior.icon,
      type,
      behavior.properties
        ? withPropertyTable(
            new BehaviorJsImplementation(),
            { MapStringPropertyDescriptor, MeasurementUnit },
            behavior.properties,
            translate,
          )
        : new Behavior(),
      new BehaviorsSharedData(),
    );
    // A capability is hidden because it comes with its objects and is not there to be added by
    // hand.
    metadata
      .setCategory(behavior.category ?? 'General')
      .setHelpPath(behavior.helpPath ?? '')
      .setHidden(behavior.isCapability ?? false);
    // The order counts: the object is the first parameter and the behavior the second, ahead of
    // those of the instruction itself.
    declareAll(metadata, behavior.sections, {
      object: { type: 'object', label: 'Object' },
      behavior: { type: 'behavior', label: 'Behavior', extraInfo: type },
    });
  }

  function declareObject(type: string, object: ObjectDeclaration): void {
    // The configuration is a factory, called here once for the type; the base of all objects has
    // none and passes undefined.
    const metadata = extension
      .addObject(type, object.name, object.help, object.icon, object.configuration?.())
      .setCategory(object.category ?? 'General')
      .setHelpPath(object.helpPath ?? '')
      .setAssetStoreTag(object.assetStoreTag ?? '')
      .setOpenFullEditorLabel(object.openFullEditorLabel ?? '')
      .setHidden(object.isHidden ?? false);
    for (const behavior of object.behaviors ?? []) metadata.addDefaultBehavior(behavior);
    declareAll(metadata, object.sections, {
      object: { type: 'object', label: 'Object', extraInfo: type },
    });
  }

  function declareAll(owner: InstructionsOwner, sections: readonly Section[] = [], lead?: Parameters): void {
    // An empty group, as in the common instructions, is not registered. Where sections share a
    // group, the first one decides its icon.
    for (const { group, icon } of sections)
      if (group && !extension.groups.has(group))
        extension.addInstructionOrExpressionGroupMetadata(group).setIcon(icon);
    declareSections(owner, { ParameterOptions }, (text) => text, sections, { lead });
  }
}
