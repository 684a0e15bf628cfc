import type { EventsList } from '../../events/EventsList';
import type { EventsScope } from '../../events/EventsScope';
import type { EventsFunctionsExtension } from '../../events/extensions/EventsFunctionsExtension';
import { type EventsVisitor, walkEvents, walkExtension, walkSheets } from '../../events/walkEvents';
import type { Declaration } from '../../metadata/Declaration';
import { MetadataProvider } from '../../metadata/MetadataProvider';
import type { EffectsContainer } from '../../model/effects/EffectsContainer';
import type { LayersContainer } from '../../model/layers/LayersContainer';
import type { ObjectsContainer } from '../../model/objects/ObjectsContainer';
import type { vnObject } from '../../model/objects/vnObject';
import type { Project } from '../../project/Project';
import { JsPlatform } from '../../vocabulary/JsPlatform';
import { visitNames } from '../events/visitNames';
import { variantsOf } from '../objectsOf';

/** Collects the extensions that declare what parts of a project are made with. */
export class ExtensionsScan {
  readonly found = new Set<string>();
  private readonly platform = JsPlatform.get();
  /** The extension behind each declaration. */
  private readonly extensionNames = new Map<Declaration, string>();

  constructor(private readonly project: Project) {
    for (const extension of this.platform.extensions) {
      const { name, objects, behaviors, effects } = extension;
      for (const effect of effects.values()) this.extensionNames.set(effect, name);
      for (const owner of [extension, ...objects.values(), ...behaviors.values()]) {
        this.extensionNames.set(owner, name);
        for (const { items } of [owner.actions, owner.conditions, owner.expressions, owner.strExpressions])
          for (const declaration of items.values()) this.extensionNames.set(declaration, name);
      }
    }
  }

  addProject(): void {
    const { objects, layouts, extensions } = this.project;
    this.addObjects(objects);
    for (const layout of layouts) {
      this.addObjects(layout.objects);
      this.addLayers(layout.layers);
    }
    walkSheets(this.project, this.visitor);
    for (const extension of extensions) this.addExtension(extension);
  }

  addExtension(extension: EventsFunctionsExtension): void {
    const { behaviors, objects, eventsFunctions } = extension;
    for (const object of objects.entities)
      for (const variant of variantsOf(object)) {
        this.addObjects(variant.objects);
        this.addLayers(variant.layers);
      }
    for (const { objectType, properties } of behaviors.entities) {
      if (objectType) this.addObjectType(objectType);
      for (const { type, extraInfo } of properties.properties)
        if (type === 'Behavior') this.addBehaviorType(extraInfo.items[0] ?? '');
    }
    for (const { functions } of [
      eventsFunctions,
      ...[...behaviors.entities, ...objects.entities].map((entity) => entity.eventsFunctions),
    ])
      for (const { parameters } of functions)
        for (const { valueType } of parameters.parameters) {
          if (valueType.isObject() && valueType.extraInfo) this.addObjectType(valueType.extraInfo);
          if (valueType.isBehavior()) this.addBehaviorType(valueType.extraInfo);
        }
    walkExtension(this.project, extension, this.visitor);
  }

  addEvents(events: EventsList, scope: EventsScope): void {
    walkEvents(events, scope, this.visitor);
  }

  addObject({ type, behaviors, effects }: vnObject): void {
    this.addObjectType(type);
    for (const behavior of behaviors) this.addBehaviorType(behavior.type);
    this.addEffects(effects);
  }

  private addObjects({ objects }: ObjectsContainer): void {
    for (const object of objects) this.addObject(object);
  }
  private addLayers({ layers }: LayersContainer): void {
    for (const { effects } of layers) this.addEffects(effects);
  }
  private addEffects({ effects }: EffectsContainer): void {
    for (const { effectType } of effects)
      this.add(MetadataProvider.getEffectMetadata(this.platform, effectType), effectType);
  }
  private addObjectType(type: string): void {
    this.add(MetadataProvider.getObjectMetadata(this.platform, type), type);
  }
  private addBehaviorType(type: string): void {
    this.add(MetadataProvider.getBehaviorMetadata(this.platform, type), type);
  }

  private readonly visitor: EventsVisitor = {
    ...visitNames((use) => {
      if (use.kind === 'expression') this.add(use.metadata, use.name);
    }),
    instruction: ({ type }, isCondition) => {
      const find = isCondition ? MetadataProvider.getConditionMetadata : MetadataProvider.getActionMetadata;
      this.add(find(this.platform, type), type);
    },
  };

  /** Where an extension isn't loaded, the types still start with its name. */
  private add(declaration: Declaration | undefined, type: string): void {
    const name = declaration && this.extensionNames.get(declaration);
    if (name) this.found.add(name);
    else if (type.includes('::')) this.found.add(type.slice(0, type.indexOf('::')));
  }
}
