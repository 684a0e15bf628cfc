/**
 * An example of everything that an extension can declare. Only development builds of the editor load it: copy it to
 * start an extension of your own.
 */
import type { CoreLibrary } from '@core/initialize';
import type { ObjectJsImplementation, PlatformExtension, SerializerElement } from '@core/library';
import { declareSections } from '@core/tables/declareSections';
import { declareBehavior, makeExtension } from '@core/tables/extensionTable';
import { expression, objects, text } from '@core/tables/parameters';
import type { JsExtension, ObjectsRenderingService, Translate } from '../JsExtension';

/**
 * The scripts named below are given as paths from here, without a file ending.
 */
const folder = 'Extensions/ExampleJsExtension';
const icon = 'CppPlatform/Extensions/topdownmovementicon.png';

/**
 * Builds the extension and passes it to the `declare…` functions, which add to it in place, so the
 * same object is returned at the end. Types are named after the extension, as in
 * `MyDummyExtension::DummyObject`. The scripts of the game register their classes and filters
 * under these exact strings, so a name changed here must be changed there too.
 */
export const createExtension: JsExtension['createExtension'] = (translate, vn) => {
  const extension = makeExtension(vn, translate, {
    name: 'MyDummyExtension',
    fullName: 'My Dummy Extension',
    description: 'An example of a declaration of an extension',
    shortDescription: 'Example/dummy extension for testing extension declaration patterns.',
    author: 'The Kelvaro team',
    license: 'MIT',
    groupIcon: icon,
  });
  // The text documents what the script adds to the harness, so it has to change along with
  // `countExampleObjects`.
  extension.addGameplayTestIncludeFile(
    `${folder}/gameplaytesthelpers`,
    '- `harness.countExampleObjects()`: the number of instances of the objects of this extension.',
  );

  declareExtensionProperties(translate, extension);
  extension
    .addDependency()
    .setName('Thirteen Checker')
    .setDependencyType('npm')
    .setExportName('is-thirteen')
    .setVersion('2.0.0');
  declareEffect(translate, extension);
  declareFreeInstructions(translate, vn, extension);
  declareBehaviors(translate, vn, extension);
  declareObject(translate, vn, extension);
  return extension;
};

/** Each project that uses the extension sets these, in its properties. */
function declareExtensionProperties(translate: Translate, extension: PlatformExtension): void {
  extension
    .registerProperty('DummyPropertyString')
    .setLabel(translate('Dummy Property Name'))
    .setDescription('Type in anything :)')
    .setType('string');
  extension
    .registerProperty('DummyPropertyNumber')
    .setLabel(translate('Dummy Numeric Property Name'))
    .setDescription('Only numbers here ;)')
    .setType('number');
  extension
    .registerProperty('DummyPropertyBoolean')
    .setDescription(translate('A boolean property'))
    .setType('boolean');
}

function declareEffect(translate: Translate, extension: PlatformExtension): void {
  // The effect's name joins the two sides: `dummyeffect` registers its filter as
  // `MyDummyExtension::DummyEffect`.
  const effect = extension
    .addEffect('DummyEffect')
    .setFullName(translate('Dummy effect example'))
    .setDescription(
      translate(
        'This is an example of an effect ("shader"). This is an [external link to the wiki](https://wiki.varnoth.example) and these are **bold letters**.',
      ),
    )
    .addIncludeFile(`${folder}/dummyeffect`);
  // Nothing hands this map back to the effect, so the entries have to be made on the very map that
  // `getProperties` returns.
  const properties = effect.getProperties();
  // The filter reads this number under the same key, `opacity`, and falls back to 1 as well, which
  // leaves the picture as it is. Default values are given as strings whatever the type: '1' for a
  // number, 'true' for a boolean.
  properties
    .getOrCreate('opacity')
    .setValue('1')
    .setLabel(translate('Opacity of the effect (between 0 and 1)'))
    .setType('number')
    .setDescription(translate('This is an optional description.'));
  // The type only says that this is a resource; the extra info narrows it down to images.
  properties
    .getOrCreate('someImage')
    .setValue('')
    .setType('resource')
    .addExtraInfo('image')
    .setLabel(translate("Image resource (won't be used, just for demonstration purpose)"));
  properties
    .getOrCreate('someColor')
    .setValue('255;3;62')
    .setLabel(translate("Color (won't be used, just for demonstration purpose)"))
    .setType('color')
    .setDescription(translate('Another optional description.'));
  properties
    .getOrCreate('someBoolean')
    .setValue('true')
    .setLabel(translate('Some setting to enable or not for the effect'))
    .setType('boolean')
    .setDescription(translate('And some *optional* description.'));
}

/**
 * Instructions and expressions are declared in sections, by kind: `conditions`, `actions`, expressions that return
 * `numbers` or `texts`, and `values`, each of which is an expression, a condition and an action at once.
 * `core/tables/sections.ts` describes every field.
 */
function declareFreeInstructions(translate: Translate, vn: CoreLibrary, extension: PlatformExtension): void {
  // Each `call` names a function of the `tools` object, which the script in `includeFiles` fills,
  // so both must keep the same names. Parameters are passed in the order of their declaration,
  // while sentences refer to them by key. For example, 9 and 'four' make `myConditionFunction`
  // return true, as 9 < 10 and 4 < 5, but 10 and 'four' do not. `keepStrongObjects` takes one
  // argument more than is declared here: whether the condition is inverted.
  declareSections(
    extension,
    vn,
    translate,
    [
      {
        icon: 'res/conditions/camera24.png',
        smallIcon: 'res/conditions/camera.png',
        // Functions get the scene first, unless the section says otherwise.
        context: 'none',
        // They are in `vnrt.evtTools.exampleJsExtension`.
        tools: 'exampleJsExtension',
        conditions: {
          MyNewCondition: {
            name: 'Dummy condition example',
            help: 'This is an example of a condition displayed in the events sheet. Will return true if the number is less than 10 and the length of the text is less than 5.',
            sentence: 'Call the example condition with {number} and {text}',
            parameters: { number: expression('Number 1'), text: text('Text 1') },
            call: 'myConditionFunction',
          },
          HasStrength: {
            name: 'Dummy objects with some strength',
            help: 'Picks the dummy objects that are at least that strong.',
            sentence: '{objects} have a strength of at least {strength}',
            parameters: {
              objects: objects('Objects', 'MyDummyExtension::DummyObject'),
              strength: expression('Strength'),
            },
            // The function keeps the instances that it is true for.
            picks: true,
            call: 'keepStrongObjects',
          },
        },
      },
      {
        icon: 'res/actions/camera.png',
        context: 'none',
        tools: 'exampleJsExtension',
        texts: {
          DummyStrExpression: {
            name: 'Dummy string expression example',
            help: 'This is an example of an expression returning a string',
            call: 'getString',
          },
        },
      },
    ],
    { includeFiles: [`${folder}/examplejsextensiontools`] },
  );
  // What the engine has anyway needs no script.
  declareSections(extension, vn, translate, [
    {
      icon: 'res/actions/camera.png',
      context: 'none',
      numbers: {
        DummyExpression: {
          name: 'Dummy expression example',
          help: 'This is an example of an expression',
          parameters: { maximum: expression('Maximum') },
          call: 'vnrt.random',
        },
      },
    },
  ]);
}

/**
 * Declares two behaviors in two ways: the first spells out the three functions of its
 * implementation, and the second has `keepingOneText` write them, once for the behavior and once
 * for its shared data.
 */
function declareBehaviors(translate: Translate, vn: CoreLibrary, extension: PlatformExtension): void {
  // An implementation is three functions around a stored content: one fills it at first, one
  // writes a property into it and one lists the properties from it. They have to agree on the
  // attribute names.
  const dummyBehavior = new vn.BehaviorJsImplementation();
  // `property1` and `property2` are the names in the stored content. The editor's names, such as
  // 'My first property', appear only in the other two functions.
  dummyBehavior.initializeContent = (content) => {
    content.setStringAttribute('property1', 'Initial value 1');
    content.setBoolAttribute('property2', true);
  };
  // The result tells whether the name is known, so a property added to `getProperties` also needs
  // a branch here, or setting it is refused.
  dummyBehavior.updateProperty = (content, name, value) => {
    if (name === 'My first property') content.setStringAttribute('property1', value);
    else if (name === 'My other property') content.setBoolAttribute('property2', value === '1');
    else return false;
    return true;
  };
  // Makes a new map at each call. Changing a property in that map does not touch the content,
  // which is what `updateProperty` is for.
  dummyBehavior.getProperties = (content) => {
    const properties = new vn.MapStringPropertyDescriptor();
    properties.getOrCreate('My first property').setValue(content.getStringAttribute('property1'));
    // The stored boolean becomes 'true' or 'false' here, unlike the '1' that `updateProperty`
    // takes.
    properties
      .getOrCreate('My other property')
      .setValue(String(content.getBoolAttribute('property2')))
      .setType('Boolean')
      .setGroup(translate('Look and Feel'));
    return properties;
  };
  declareBehavior(extension, vn, translate, {
    name: 'DummyBehavior',
    fullName: 'Dummy behavior for testing',
    description: 'Do nothing.',
    icon,
    includeFiles: [`${folder}/dummyruntimebehavior`, `${folder}/examplejsextensiontools`],
    // Most behaviors only need a table of `properties`. This one keeps them under other names.
    implementation: dummyBehavior,
  });
  // `getSharedText` in the game reads the attribute `sharedProperty1` from the shared content by
  // that name, so it can't be renamed here alone.
  declareBehavior(extension, vn, translate, {
    name: 'DummyBehaviorWithSharedData',
    fullName: 'Dummy behavior with shared data for testing',
    description: 'Do nothing but use shared data.',
    icon,
    includeFiles: [`${folder}/dummywithshareddataruntimebehavior`, `${folder}/examplejsextensiontools`],
    // What a behavior keeps for each object, and what all behaviors of a name share in a scene, work alike.
    implementation: keepingOneText(
      new vn.BehaviorJsImplementation(),
      vn,
      'My behavior property',
      'property1',
      'Initial value 1',
    ),
    sharedImplementation: keepingOneText(
      new vn.BehaviorSharedDataJsImplementation(),
      vn,
      'My shared property',
      'sharedProperty1',
      'Initial shared value 1',
    ),
  });
}

/**
 * Fills in the three functions of an implementation that keeps a single text, and returns the same
 * object, not a copy. The type parameter keeps the kind that was passed in, so the result fits
 * either `implementation` or `sharedImplementation`. `property` is the name that the editor uses,
 * `attribute` the one in the stored content.
 */
function keepingOneText<
  Implementation extends InstanceType<
    CoreLibrary['BehaviorJsImplementation'] | CoreLibrary['BehaviorSharedDataJsImplementation']
  >,
>(
  implementation: Implementation,
  vn: CoreLibrary,
  property: string,
  attribute: string,
  initialValue: string,
): Implementation {
  implementation.initializeContent = (content: SerializerElement) => {
    content.setStringAttribute(attribute, initialValue);
  };
  implementation.updateProperty = (content: SerializerElement, name: string, value: string) => {
    // Any other name leaves the content alone and is reported as unknown.
    if (name !== property) return false;
    content.setStringAttribute(attribute, value);
    return true;
  };
  // Reads the attribute that the other two functions write, so a new behavior shows `initialValue`
  // until it is updated.
  implementation.getProperties = (content: SerializerElement) => {
    const properties = new vn.MapStringPropertyDescriptor();
    properties.getOrCreate(property).setValue(content.getStringAttribute(attribute));
    return properties;
  };
  return implementation;
}

interface DummyContent {
  property1: string;
  property2: boolean;
  /**
   * Starts as the number 123 but becomes a string once it is edited, since `updateProperty` stores
   * the value as it comes. Code that calculates with it has to convert it first.
   */
  property3: number | string;
  myImage: string;
}
/** Each object has a content of its own, a copy of the declared one. */
const contentOf = (object: ObjectJsImplementation): DummyContent =>
  object.content as Record<string, unknown> & DummyContent;

/**
 * Declares the object in two steps: its implementation, which holds the properties for the editor,
 * and then its metadata, with the scripts and instructions for the game. Properties of the object
 * live in its content, and those of a placed instance are stored on the instance.
 */
function declareObject(translate: Translate, vn: CoreLibrary, extension: PlatformExtension): void {
  const dummyObject = new vn.ObjectJsImplementation();
  const initialContent: DummyContent = {
    property1: 'Hello world',
    property2: true,
    property3: 123,
    myImage: '',
  };
  // The declared default. In the game, `property1` of an object's content becomes the text that
  // `DummyRuntimeObject` starts with.
  dummyObject.content = { ...initialContent };

  // This must be a `function`, not an arrow function: `this` is the object being edited, while
  // `dummyObject` is only the declared model. Writing to `dummyObject.content` instead would leave
  // the edited object unchanged. With '456' set as the third property of one object, another still
  // has '123'.
  dummyObject.updateProperty = function (this: ObjectJsImplementation, name, value) {
    const content = contentOf(this);
    // `contentOf` returns the object's own content, not a copy, so these assignments are what
    // stores the value. As for the behavior, only '1' makes the boolean true.
    if (name === 'My first property') content.property1 = value;
    else if (name === 'My other property') content.property2 = value === '1';
    else if (name === 'My third property') content.property3 = value;
    else if (name === 'myImage') content.myImage = value;
    else return false;
    return true;
  };
  // Uses `this` for the same reason as `updateProperty`. The properties are created in the order
  // in which they are to be listed.
  dummyObject.getProperties = function (this: ObjectJsImplementation) {
    const { property1, property2, property3, myImage } = contentOf(this);
    const properties = new vn.MapStringPropertyDescriptor();
    properties.getOrCreate('My first property').setValue(property1);
    properties.getOrCreate('My other property').setValue(String(property2)).setType('boolean');
    // `String` is needed because the content may hold a number or a string here: 123 and '123'
    // both give '123'.
    properties.getOrCreate('My third property').setValue(String(property3)).setType('number');
    properties
      .getOrCreate('myImage')
      .setValue(myImage)
      .setType('resource')
      .addExtraInfo('image')
      .setLabel(translate("Image resource (won't be shown, just for demonstration purpose)"));
    return properties;
  };

  // An arrow function is enough here, as everything is kept on the instance that is passed in. The
  // names `instanceprop1` and `instanceprop2` must match those in `getInitialInstanceProperties`.
  dummyObject.updateInitialInstanceProperty = (instance, name, value) => {
    // The first is stored as a string and the second as a number: '2.5' is parsed and kept as 2.5.
    // Each has to be read back with the getter of its own kind.
    if (name === 'My instance property') instance.setRawStringProperty('instanceprop1', value);
    else if (name === 'My other instance property')
      instance.setRawDoubleProperty('instanceprop2', Number.parseFloat(value));
    else return false;
    return true;
  };
  // Lists the values stored on the instance, with the number turned back into a string, as
  // properties hold strings.
  dummyObject.getInitialInstanceProperties = (instance) => {
    const properties = new vn.MapStringPropertyDescriptor();
    properties.getOrCreate('My instance property').setValue(instance.getRawStringProperty('instanceprop1'));
    properties
      .getOrCreate('My other instance property')
      .setValue(String(instance.getRawDoubleProperty('instanceprop2')))
      .setType('number');
    return properties;
  };

  // The game needs both scripts: one registers the class of the object, and the other the renderer
  // that draws it. They use the same type name.
  const object = extension
    .addObject(
      'DummyObject',
      translate('Dummy object for testing'),
      translate('This dummy object does nothing'),
      icon,
      dummyObject,
    )
    .setCategory('Testing')
    .setIncludeFile(`${folder}/dummyruntimeobject`)
    .addIncludeFile(`${folder}/dummyruntimeobject-renderer`);
  // Here `get`, `set` and `call` name methods of `DummyRuntimeObject`, not free functions. The
  // `lead` puts the object before the declared parameters, which is why a sentence can mention
  // {object}, while `myMethod` receives just the number and the text. A change with an operator
  // goes through both accessors: adding 2 to a strength of 1 reads 1 with `getStrength` and passes
  // 3 to `setStrength`.
  declareSections(
    object,
    vn,
    translate,
    [
      {
        icon: 'res/conditions/camera24.png',
        smallIcon: 'res/conditions/camera.png',
        isUnscoped: true,
        // Each makes an expression, a condition and an action.
        values: {
          Strength: {
            name: 'Dummy strength',
            subject: 'the strength of the dummy object',
            sentence: 'the strength',
            get: 'getStrength',
            set: 'setStrength',
          },
        },
        conditions: {
          DummyTextLength: {
            name: 'Dummy text length',
            help: 'Compares the length of the first property.',
            sentence: 'the length of the text',
            // Adds an operator and the value to compare to.
            compares: { type: 'number', label: 'Length' },
            call: 'getTextLength',
          },
        },
        actions: {
          ChangeDummyText: {
            name: 'Dummy text',
            help: 'Changes the text of the dummy object.',
            sentence: 'the text',
            // Adds an operator and a value, so that a text can also be appended to.
            changes: { type: 'string', label: 'Text' },
            get: 'getText',
            call: 'setText',
          },
          MyMethod: {
            name: 'Display a dummy text in Developer console',
            help: 'Display a dummy text in Developer console. Open it with CTRL-SHIFT-J (Cmd-Alt-J on macOS).',
            sentence: 'Display a dummy text for {object}, with params: {number}, {text}',
            parameters: { number: expression('Number 1'), text: text('Text 1') },
            // A method of the object.
            call: 'myMethod',
          },
        },
      },
    ],
    { lead: { object: { type: 'object', label: 'Object', extraInfo: 'DummyObject' } } },
  );
}

/** An empty string for each check that passes. */
export const runExtensionSanityTests: JsExtension['runExtensionSanityTests'] = (vn, extension) => [
  vn.ProjectHelper.sanityCheckBehaviorProperty(
    extension.getBehaviorMetadata('MyDummyExtension::DummyBehavior').get(),
    'My first property',
    'Testing value',
  ),
  vn.ProjectHelper.sanityCheckBehaviorsSharedDataProperty(
    extension.getBehaviorMetadata('MyDummyExtension::DummyBehaviorWithSharedData').getSharedDataInstance(),
    'My shared property',
    'Testing value',
  ),
];

/**
 * Needs no editor component of its own: the service's default one is registered for the type, with
 * a help page.
 */
export const registerEditorConfigurations: JsExtension['registerEditorConfigurations'] = (service) => {
  service.registerEditorConfiguration(
    'MyDummyExtension::DummyObject',
    service.getDefaultObjectJsImplementationPropertiesEditor({
      helpPagePath: '/extensions/extend-varnoth',
    }),
  );
};

/**
 * The type must be that of the declared object, as it ties the renderer to it.
 */
export const registerInstanceRenderers: JsExtension['registerInstanceRenderers'] = (service) => {
  service.registerInstanceRenderer('MyDummyExtension::DummyObject', makeRenderer(service));
};

/**
 * Makes the class inside a function because its base class and the drawing library are only known
 * once the service is passed in.
 */
function makeRenderer({ RenderedInstance, CANVAS }: ObjectsRenderingService) {
  /** Shows the first property as a text, where the instance stands. */
  return class RenderedDummyObjectInstance extends RenderedInstance<ObjectJsImplementation> {
    /**
     * Field initializers run after the constructor of the base class, so `setCanvasObject` can
     * already be called here. The anchor of 0.5 makes the middle of the text its origin, to go
     * with `placeAtCenter`.
     */
    private readonly text = this.setCanvasObject(new CANVAS.Text({ anchor: 0.5 }));

    /**
     * Static, because a thumbnail is asked for without any instance at hand.
     */
    static getThumbnail(): string {
      return 'CppPlatform/Extensions/texticon24.png';
    }

    /**
     * Reads the content again at each update, so an edited first property shows up. The text is
     * set before it is placed, because its width and height change with it.
     */
    override update(): void {
      this.text.text = contentOf(this._associatedObjectConfiguration).property1;
      this.placeAtCenter(this.text);
    }
    /**
     * The base class goes first, while the text still exists: once destroyed, it can't be used any
     * more.
     */
    override onRemovedFromScene(): void {
      super.onRemovedFromScene();
      this.text.destroy();
    }
    /**
     * The default size is that of the drawn text, so it grows and shrinks with the first property.
     */
    override getDefaultWidth(): number {
      return this.text.width;
    }
    override getDefaultHeight(): number {
      return this.text.height;
    }
  };
}
