/*
 * Checks how behaviors and objects work with types that are written in scripts or declared in a
 * project's extension. The first tests cover the errors for missing functions, and the later ones
 * follow stored values through cloning, failed loading, a missing extension and overrides on an
 * instance.
 */
import { expect, test } from 'vitest';
import { createCoreLibrary } from '../../initialize';
import { buildRichProject } from '../../testing/richProject';

const vn = createCoreLibrary();
const element = () => new vn.SerializerElement();
const instance = () => new vn.InitialInstance();

/**
 * Returns the thrown value itself, so that `toBe` accepts only the bare string and not an `Error`
 * with the same message. Gives undefined if nothing is thrown.
 */
const thrownBy = (call: () => unknown): unknown => {
  try {
    call();
  } catch (error) {
    return error;
  }
  return undefined;
};

test.each([vn.BehaviorJsImplementation, vn.BehaviorSharedDataJsImplementation])(
  'a function missing in the script of a %o is thrown as a plain string',
  (Implementation) => {
    const script = new Implementation();
    // The messages use the `className` that each subclass returns, which has to equal the name of
    // the class.
    const { name } = Implementation;
    expect(thrownBy(() => script.fillContent(element()))).toBe(
      `initializeContent is not defined on a ${name}.`,
    );
    expect(thrownBy(() => script.changeProperty(element(), 'a', 'b'))).toBe(
      `updateProperty is not defined on a ${name}.`,
    );
    expect(thrownBy(() => script.propertiesOf(element()))).toBe(`getProperties is not defined on a ${name}.`);
    // Once the function exists, the check for a missing one passes and the check of its result is
    // reached. The cast gets past the declared type, which requires a descriptor.
    script.getProperties = () => undefined as never;
    expect(thrownBy(() => script.propertiesOf(element()))).toBe(
      `getProperties returned nothing in a vn::${name}.`,
    );
  },
);

test('a function missing in the script of an object is thrown as a plain string', () => {
  const script = new vn.ObjectJsImplementation();
  const missing = (member: string) => `${member} is not defined on a ObjectJsImplementation.`;
  expect(thrownBy(() => script.getProperties())).toBe(missing('getProperties'));
  expect(thrownBy(() => script.updateProperty('a', 'b'))).toBe(missing('updateProperty'));
  expect(thrownBy(() => script.getInitialInstanceProperties(instance()))).toBe(
    missing('getInitialInstanceProperties'),
  );
  expect(thrownBy(() => script.updateInitialInstanceProperty(instance(), 'a', 'b'))).toBe(
    missing('updateInitialInstanceProperty'),
  );
  // Scripts of objects also need a `content`, and the backticks are part of the message.
  expect(thrownBy(() => script.serializeTo(element()))).toBe(missing('`content`'));
});

test('objects of a script share its functions, and each has a content of its own', () => {
  const project = buildRichProject();
  const { objects } = project.getLayout('Shore');
  const lamp = vn.asObjectJsImplementation(objects.getObject('Lamp').getConfiguration());
  const other = objects.insertNewObject(project, 'Workshop::Lamp', 'Lamp2', 0).getConfiguration();
  // Both objects use the same script, yet one has 100 and the new one 60, so the value can't be
  // stored in the script.
  expect(lamp.getProperties().get('power').getValue()).toBe('100');
  expect(other.getProperties().get('power').getValue()).toBe('60');
  expect(lamp.clone().release().getProperties().get('power').getValue()).toBe('100');
  // An array stands where an object is required. The value read afterwards is still 100, so a
  // refused load must leave the old content in place.
  const damaged = vn.Serializer.fromJSObject({ content: [] });
  expect(() => lamp.unserializeFrom(project, damaged)).toThrow(
    'The element passed to ObjectJsImplementation::DoUnserializeFrom is not an object.',
  );
  expect(lamp.getProperties().get('power').getValue()).toBe('100');
});

test('a script may call the library back, and its calls are checked', () => {
  const script = new vn.BehaviorJsImplementation();
  const freed = element();
  freed.delete();
  // The script touches an element that was already deleted. The error has to pass through
  // `fillContent` to its caller.
  script.initializeContent = () => freed.getValue();
  expect(() => script.fillContent(element())).toThrow(vn.UseAfterFreeError);
});

test('a behavior keeps its values while its extension is gone', () => {
  const project = buildRichProject();
  const floating = project.getObjects().getObject('Keeper').getBehavior('Floating');
  // Asks for the properties anew each time, because the behavior's type is looked up on each
  // access.
  const valueOf = (name: string) => floating.getProperties().get(name).getValue();
  expect([valueOf('Draught'), valueOf('Flag')]).toEqual(['12', 'true']);

  const harbor = element();
  // Saved before the removal, so that the same extension can be put back below.
  project.getEventsFunctionsExtension('Harbor').serializeTo(harbor);
  project.removeEventsFunctionsExtension('Harbor');
  // Without its type the behavior shows no properties, but its content isn't touched. That is why
  // the value is there again once the extension returns.
  expect(floating.getProperties().keys().size()).toBe(0);
  const list = vn.Serializer.fromJSObject([vn.Serializer.toJSObject(harbor)]);
  project.unserializeAndInsertExtensionsFrom(list);
  expect(valueOf('Draught')).toBe('12');
});

test("an instance's own values are found wherever the behavior's script keeps them", () => {
  const project = buildRichProject();
  // This script shows a property as `My property` but stores it as `property1`, so looking in the
  // content for the property's name would find nothing.
  const script = new vn.BehaviorJsImplementation();
  script.initializeContent = (content) => {
    content.setStringAttribute('property1', 'old');
  };
  script.getProperties = (content) => {
    const properties = new vn.MapStringPropertyDescriptor();
    properties.getOrCreate('My property').setValue(content.getStringAttribute('property1'));
    return properties;
  };
  script.updateProperty = (content, name, value) => {
    if (name === 'My property') content.setStringAttribute('property1', value);
    // The result tells whether the change was accepted. On false, the search for the stored key
    // falls back to the property's own name.
    return name === 'My property';
  };
  const extension = new vn.PlatformExtension();
  extension.setExtensionInformation('Odd', 'Odd', '', '', '');
  extension.addBehavior('Odd', 'Odd', 'Odd', '', '', '', 'Odd', script, new vn.BehaviorsSharedData());
  // Has to be in the platform before the behaviors below are used, since they find their script
  // through the type `Odd::Odd`.
  vn.JsPlatform.get().addNewExtension(extension);

  const crab = project.getLayout('Shore').getObjects().getObject('Crab');
  const odd = crab.addNewBehavior(project, 'Odd::Odd', 'Odd');
  const placed = instance();
  const own = placed.addNewBehaviorOverriding(project, 'Odd::Odd', 'Odd');
  // A new override holds no values of its own, although the script would fill in `old`.
  expect(placed.hasAnyOverriddenProperty(crab)).toBe(false);
  own.updateProperty('My property', 'new');
  // To find the key, the behavior applies the initial value `old` to an empty element and sees
  // which child appears: `property1`. That child exists in the override, so the answer is true.
  expect(own.hasPropertyValue('My property')).toBe(true);
  expect(placed.hasAnyOverriddenPropertyForBehavior(odd)).toBe(true);
  // Finds `property1` in the same way and removes it, which leaves the instance without any
  // override.
  own.removeProperty('My property');
  expect(placed.hasAnyOverriddenProperty(crab)).toBe(false);
});
