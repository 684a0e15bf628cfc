/*
 * Turns extensions, behaviors, objects and functions made with events into entries of a
 * PlatformExtension. The caller passes the same PlatformExtension to each method: one call fills
 * in the general information, others add free functions, behaviors and objects. Behaviors and
 * objects share one path, which records their method names, declares their functions except the
 * lifecycle ones, and adds hidden entries for their properties. The names of generated code come
 * from the same helpers as the function names in the metadata, so that calls and code match.
 */
import { BoundObject } from '../binding/BoundObject';
import type { MapStringString } from '../binding/collections';
import type { EventsBasedBehavior } from '../events/extensions/EventsBasedBehavior';
import type { EventsBasedEntity } from '../events/extensions/EventsBasedEntity';
import type { EventsBasedObject } from '../events/extensions/EventsBasedObject';
import type { EventsFunction } from '../events/extensions/EventsFunction';
import type { EventsFunctionsExtension } from '../events/extensions/EventsFunctionsExtension';
import type { PropertiesContainer } from '../events/properties/PropertiesContainer';
import type { BehaviorMetadata } from '../metadata/BehaviorMetadata';
import type { ObjectMetadata } from '../metadata/ObjectMetadata';
import type { PlatformExtension } from '../metadata/PlatformExtension';
import type { TypeMetadata } from '../metadata/TypeMetadata';
import { ValueTypeMetadata } from '../metadata/ValueTypeMetadata';
import { PropertiesImplementation } from '../model/behaviors/PropertiesImplementation';
import { CustomObjectConfiguration } from '../model/objects/CustomObjectConfiguration';
import type { Project } from '../project/Project';
import { type FunctionOwner, isLifecycleFunction } from '../tables/lifecycleFunctions';
import { familyOf } from '../tables/valueTypes';
import { codeName, codeNamespace, extensionPrefix, methodName } from './codeNames';
import { declareFunction, type FunctionMetadata } from './declareFunction';

/** Declares extensions made of events, as modules declare the built-in ones. */
export class MetadataDeclarationHelper extends BoundObject {
  static declareExtension(platformExtension: PlatformExtension, extension: EventsFunctionsExtension): void {
    const { name, fullName, description, author } = extension;
    const icon = iconOf(extension);
    platformExtension.isOfProject = true;
    platformExtension
      .setExtensionInformation(name, fullName || name, description, author, '')
      .setShortDescription(extension.shortDescription)
      .setCategory(extension.category)
      .setDimension(extension.dimension)
      .setTags(extension.tags.items.join(','))
      .setExtensionHelpPath(extension.helpPath)
      .setIconUrl(icon);
    // The group bears the same title as the extension: the full name or, if that is empty, the
    // name.
    platformExtension.addInstructionOrExpressionGroupMetadata(fullName || name).setIcon(icon);
    // Each dependency is copied through its saved form into a newly added one, so the two
    // extensions don't share the object.
    for (const dependency of extension.dependencies.items)
      platformExtension.addDependency().load(dependency.save());
  }

  generateFreeFunctionMetadata(
    _project: Project,
    platformExtension: PlatformExtension,
    extension: EventsFunctionsExtension,
    eventsFunction: EventsFunction,
  ): FunctionMetadata {
    // Callers get a metadata object for lifecycle functions too, but these are not declared as
    // instructions.
    if (isLifecycleFunction('extension', eventsFunction.name))
      return platformExtension.addLifecycleFunction();
    const prefix = extensionPrefix(extension);
    return declareFunction(eventsFunction, {
      owner: platformExtension,
      functions: extension.eventsFunctions,
      icon: iconOf(extension),
      // Takes the function as an argument because the call may be to another one than
      // `eventsFunction`, such as the getter of a setter. `Heal_all` in the extension `Health`
      // gives `vnrt.evtsExt__Health__Heal_95all.func`.
      callOf: (called) => `${codeNamespace(prefix, called)}.func`,
    });
  }

  /** Declares the behavior, and fills in what the methods of its class are called, by the names of the functions. */
  static generateBehaviorMetadata(
    _project: Project,
    platformExtension: PlatformExtension,
    extension: EventsFunctionsExtension,
    behavior: EventsBasedBehavior,
    methodNames: MapStringString,
  ): BehaviorMetadata {
    const { name, fullName, description } = behavior;
    const metadata = platformExtension
      .addBehavior(
        name,
        fullName || name,
        name,
        description,
        '',
        iconOf(behavior, extension),
        name,
        new PropertiesImplementation(behavior.properties),
        new PropertiesImplementation(behavior.sharedProperties),
      )
      .setObjectType(behavior.objectType);
    declareEntity(metadata, 'behavior', behavior, methodNames);
    // The longer prefix keeps a shared property apart from an ordinary one of the same name:
    // `Speed` gives `SharedPropertySpeed` here and `PropertySpeed` in declareEntity.
    declareProperties(metadata, 'SharedProperty', behavior.sharedProperties, behavior);
    return metadata;
  }

  /**
   * Declares the object and fills in `methodNames` as for behaviors. Objects have no shared
   * properties, but get default behaviors that depend on their settings.
   */
  static generateObjectMetadata(
    _project: Project,
    platformExtension: PlatformExtension,
    extension: EventsFunctionsExtension,
    object: EventsBasedObject,
    methodNames: MapStringString,
  ): ObjectMetadata {
    const { name, fullName, description } = object;
    const icon = iconOf(object, extension);
    const metadata = platformExtension
      .addObject(name, fullName || name, description, icon, new CustomObjectConfiguration())
      .setCategory(extension.category)
      .setAssetStoreTag(object.assetStoreTag);
    for (const behavior of defaultBehaviorsOf(object)) metadata.addDefaultBehavior(behavior);
    if (object.renderedIn3D) metadata.markAsRenderedIn3D();
    declareEntity(metadata, 'object', object, methodNames);
    return metadata;
  }

  static isExtensionLifecycleEventsFunction(name: string): boolean {
    return isLifecycleFunction('extension', name);
  }
  static isBehaviorLifecycleEventsFunction(name: string): boolean {
    return isLifecycleFunction('behavior', name);
  }
  static isObjectLifecycleEventsFunction(name: string): boolean {
    return isLifecycleFunction('object', name);
  }

  // --- Names in generated code, under which it is also stored

  static getExtensionCodeNamespacePrefix(extension: EventsFunctionsExtension): string {
    return extensionPrefix(extension);
  }
  /**
   * Joins the two mangled names without the `vnrt.evtsExt__` in front: `Health` and `Heal_all`
   * give `Health__Heal_95all`.
   */
  static getFreeFunctionCodeName(
    extension: EventsFunctionsExtension,
    eventsFunction: EventsFunction,
  ): string {
    return `${codeName(extension.name)}__${codeName(eventsFunction.name)}`;
  }
  /**
   * The prefix is the one that getExtensionCodeNamespacePrefix returns for the function's
   * extension.
   */
  static getFreeFunctionCodeNamespace(eventsFunction: EventsFunction, prefix: string): string {
    return codeNamespace(prefix, eventsFunction);
  }
  /**
   * The suffix is needed because codeNamespace gives the same text for a behavior and an object of
   * the same name.
   */
  static getBehaviorFunctionCodeNamespace(behavior: EventsBasedBehavior, prefix: string): string {
    return `${codeNamespace(prefix, behavior)}.Behavior`;
  }
  static getObjectFunctionCodeNamespace(object: EventsBasedObject, prefix: string): string {
    return `${codeNamespace(prefix, object)}.Object`;
  }
}

/** What custom behaviors and custom objects have in common. */
function declareEntity(
  metadata: TypeMetadata,
  kind: FunctionOwner,
  entity: EventsBasedEntity,
  methodNames: MapStringString,
): void {
  metadata.setPrivate(entity.private).setHelpPath(entity.helpPath);
  for (const eventsFunction of entity.eventsFunctions.functions) {
    const { name } = eventsFunction;
    // Comes before the lifecycle check, so that the map has those functions as well: `onCreated`
    // maps to itself, `Level` to `$Level`.
    methodNames.set(name, methodName(kind, name));
    if (isLifecycleFunction(kind, name)) continue;
    declareFunction(eventsFunction, {
      owner: metadata,
      functions: entity.eventsFunctions,
      icon: metadata.icon,
      // Just the method's name, without the namespace that free functions need.
      callOf: (called) => methodName(kind, called.name),
    });
  }
  declareProperties(metadata, 'Property', entity.properties, entity);
}

/**
 * Lets tests read the properties: each is a hidden condition or expression, for which the generated class has a
 * method of that name, unless the user has made one.
 */
function declareProperties(
  metadata: TypeMetadata,
  prefix: 'Property' | 'SharedProperty',
  { properties }: PropertiesContainer,
  { eventsFunctions }: EventsBasedEntity,
): void {
  for (const { name, type, label } of properties) {
    // The property's type is first converted to a value type, whose family then decides what kind
    // of entry is made.
    const family = familyOf(ValueTypeMetadata.convertPropertyTypeToValueType(type));
    const entryName = prefix + name;
    // Skips types without a family, and names that a function of the user has already: with a
    // function `PropertyMaximum`, the property `Maximum` gets no entry.
    if (!family || eventsFunctions.functions.some((each) => each.name === entryName)) continue;
    // A boolean gives a condition, a number an expression, and any other family a string
    // expression.
    const entry =
      family === 'boolean'
        ? metadata.addScopedCondition(entryName, label || name, '', `_PARAM0_: ${name}`, '', metadata.icon)
        : family === 'number'
          ? metadata.addExpression(entryName, label || name, '', '', metadata.icon)
          : metadata.addStrExpression(entryName, label || name, '', '', metadata.icon);
    // The object must be added first, since the condition's sentence refers to it as `_PARAM0_`.
    entry.addParameter('object', '');
    // Entries of a behavior take the behavior as second parameter, after the object.
    if ('behavior' in metadata) entry.addParameter('behavior', '', metadata.name);
    // The name is mangled as in methodName, so `PropertyMaximum` is called as `$PropertyMaximum`.
    // The generated class has to use the same name.
    entry.setFunctionName(`$${codeName(entryName)}`).setHidden();
  }
}

/**
 * Every object can be resized, scaled and flipped. One rendered in 3D gets the 3D base behavior in
 * place of opacity and effects, so it starts with four behaviors and a 2D one with five, before
 * those for animations and text.
 */
function defaultBehaviorsOf(object: EventsBasedObject): string[] {
  return [
    'ResizableCapability::ResizableBehavior',
    'ScalableCapability::ScalableBehavior',
    'FlippableCapability::FlippableBehavior',
    ...(object.renderedIn3D
      ? ['Scene3D::Base3DBehavior']
      : ['OpacityCapability::OpacityBehavior', 'EffectCapability::EffectBehavior']),
    ...(object.animatable ? ['AnimatableCapability::AnimatableBehavior'] : []),
    ...(object.textContainer ? ['TextContainerCapability::TextContainerBehavior'] : []),
  ];
}

/** The first icon that is set: the extension's is the fallback. */
const iconOf = (...candidates: { previewIconUrl: string; iconUrl: string }[]): string =>
  candidates.flatMap(({ iconUrl, previewIconUrl }) => [iconUrl, previewIconUrl]).find(Boolean) ??
  'res/functions/extension_black.svg';
