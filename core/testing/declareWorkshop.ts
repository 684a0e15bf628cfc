/*
 * Builds one extension in memory and registers it with the shared platform as the last step. Two
 * of its objects use built-in configurations, while the lamp and the glow behavior get their
 * properties from script: the lamp through methods assigned to an instance, the glow through
 * property tables.
 */
import { PlatformExtension } from '../metadata/PlatformExtension';
import { BehaviorJsImplementation } from '../model/behaviors/BehaviorJsImplementation';
import { BehaviorSharedDataJsImplementation } from '../model/behaviors/BehaviorSharedDataJsImplementation';
import { Model3DObjectConfiguration } from '../model/objects/Model3DObjectConfiguration';
import { ObjectJsImplementation } from '../model/objects/ObjectJsImplementation';
import { SpineObjectConfiguration } from '../model/objects/SpineObjectConfiguration';
import { MapStringPropertyDescriptor } from '../properties/MapStringPropertyDescriptor';
import { withPropertyTable } from '../tables/propertyTable';
import { JsPlatform } from '../vocabulary/JsPlatform';

/** Declares what extension modules can declare: a 3D model, a skeleton, and an object and a behavior in script. */
export function declareWorkshop(): void {
  const workshop = new PlatformExtension();
  workshop.setExtensionInformation('Workshop', 'Workshop', 'Things written in scripts.', '', 'MIT');
  workshop.registerProperty('Address').setLabel('Address').setType('string');
  workshop.addObject('Model', 'Model', 'A 3D model', '', new Model3DObjectConfiguration());
  workshop.addObject('Skeleton', 'Skeleton', 'A moving skeleton', '', new SpineObjectConfiguration());
  workshop.addObject('Lamp', 'Lamp', 'A lamp', '', makeLamp());

  const vn = { MapStringPropertyDescriptor };
  // The radius and picture belong to the behavior itself, the brightness to its shared data, so
  // the two tables go on separate implementations that are passed together to `addBehavior`.
  const glow = withPropertyTable(new BehaviorJsImplementation(), vn, [
    { name: 'radius', type: 'number', value: 40, label: 'Radius' },
    { name: 'picture', type: 'resource', value: '', label: 'Picture', extraInfo: 'image' },
  ]);
  const sharedGlow = withPropertyTable(new BehaviorSharedDataJsImplementation(), vn, [
    { name: 'Brightness', type: 'number', value: 1, label: 'Brightness' },
  ]);
  workshop.addBehavior('Glow', 'Glow', 'Glow', 'Shines', '', '', 'Glow', glow, sharedGlow);

  const fog = workshop.addEffect('Fog').setFullName('Fog');
  fog.getProperties().getOrCreate('texture').setType('resource').addExtraInfo('image');
  JsPlatform.get().addNewExtension(workshop);
}

/**
 * The content record is the single source of the lamp's properties: they are rebuilt from it at
 * each call, and updates write back to it.
 */
function makeLamp(): ObjectJsImplementation {
  const lamp = new ObjectJsImplementation();
  lamp.content = { color: '255;240;180', power: 60, picture: '' };
  // A `function` rather than an arrow, so that `this` is the object on which it is called, which
  // needn't be `lamp`.
  lamp.getProperties = function () {
    const properties = new MapStringPropertyDescriptor();
    for (const [name, value] of Object.entries(this.content ?? {}))
      properties.getOrCreate(name).setValue(String(value));
    // The loop has already created this property from the content; here it only gains its type and
    // kind of resource.
    properties.getOrCreate('picture').setType('resource').addExtraInfo('image');
    return properties;
  };
  lamp.updateProperty = function (name, value) {
    // A name that isn't in the content is refused, so updates can't add properties.
    if (!this.content || !(name in this.content)) return false;
    // Values arrive as text: "75" for the power is stored as the number 75, and shown as "75"
    // again by `String`.
    this.content[name] = name === 'power' ? Number(value) : value;
    return true;
  };
  // The label is kept in the instance rather than in the lamp's content, so these two need no
  // `this`.
  lamp.getInitialInstanceProperties = (instance) => {
    const properties = new MapStringPropertyDescriptor();
    properties.getOrCreate('label').setValue(instance.getRawStringProperty('label'));
    return properties;
  };
  lamp.updateInitialInstanceProperty = (instance, name, value) => {
    instance.setRawStringProperty(name, value);
    return true;
  };
  return lamp;
}
