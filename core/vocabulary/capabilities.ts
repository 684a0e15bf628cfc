/*
 * Builds seven plain records, one extension for each capability, each holding a single behavior
 * with the sections that describe its values, conditions and actions. A small helper makes the
 * record from a name and a behavior: it reuses the behavior's name, help and icon for the
 * extension, and sets isCapability itself so that no entry can forget it. Nothing is registered
 * here; declareExtension takes records of this shape and hides the behaviors marked in this way.
 * Getters, setters and calls are given as text, so the type checker does not notice when one of
 * them stops matching a real function.
 */
import { number, type Parameter, text, yesNo } from '../tables/parameters';
import type { BehaviorDeclaration, ExtensionDeclaration } from './declarations';

/*
 * What several types of objects can do: each is a behavior that these objects always have, so that events, groups
 * and other behaviors can rely on it.
 */

const capability = (
  name: string,
  behaviorName: string,
  behavior: Omit<BehaviorDeclaration, 'isCapability'>,
): ExtensionDeclaration => ({
  name: `${name}Capability`,
  fullName: behavior.name,
  help: behavior.help,
  category: 'General',
  icon: behavior.icon,
  hasPrefix: true,
  behaviors: { [`${behaviorName}Behavior`]: { ...behavior, isCapability: true } },
});

/**
 * The helper makes this the extension ResizableCapability with the behavior ResizableBehavior, so
 * both strings passed to it become part of type names. Width and height can each be changed alone,
 * while SetSize hands both to one call, in the order of the keys in its parameters. The words in
 * braces have to be such keys; {object} is the exception, as declareExtension supplies it as a
 * leading parameter of every behavior.
 */
const resizable = capability('Resizable', 'Resizable', {
  name: 'Resizable capability',
  defaultName: 'Resizable',
  help: 'Change the width and the height of an object.',
  icon: 'res/actions/scale24_black.png',
  sections: [
    {
      group: 'Size',
      icon: 'res/actions/scale24_black.png',
      values: {
        Width: { name: 'Width', subject: 'the width', get: 'getWidth', set: 'setWidth' },
        Height: { name: 'Height', subject: 'the height', get: 'getHeight', set: 'setHeight' },
      },
      actions: {
        SetSize: {
          name: 'Size',
          help: 'Change the width and the height of an object.',
          sentence: 'Change the size of {object} to {width} x {height}',
          parameters: { width: number('Width'), height: number('Height') },
          call: 'setSize',
        },
      },
    },
  ],
});

/**
 * Shared by the three values below, so that they ask for a scale with the same label. It describes
 * the number to compare with or to set. The 1 in the label is only a hint to the reader: no
 * default is set here.
 */
const scale = { type: 'number', label: 'Scale (1 by default)' };

/**
 * The overall scale and the two axes have getters and setters of their own, and the axes are
 * marked as advanced. A scale is a factor, not a size: an object 40 pixels wide at scale 2 is 80
 * pixels wide. The key Value is used again for the opacity and the text, which is no clash, since
 * each is declared on a behavior of its own.
 */
const scalable = capability('Scalable', 'Scalable', {
  name: 'Scalable capability',
  defaultName: 'Scale',
  help: 'Change the scale of an object: 1 is its original size, 2 is twice as large.',
  icon: 'res/actions/scale24_black.png',
  sections: [
    {
      group: 'Size',
      icon: 'res/actions/scale24_black.png',
      values: {
        Value: { name: 'Scale', subject: 'the scale', value: scale, get: 'getScale', set: 'setScale' },
        X: {
          name: 'Scale on X axis',
          subject: 'the scale on the X axis',
          value: scale,
          get: 'getScaleX',
          set: 'setScaleX',
          isAdvanced: true,
        },
        Y: {
          name: 'Scale on Y axis',
          subject: 'the scale on the Y axis',
          value: scale,
          get: 'getScaleY',
          set: 'setScaleY',
          isAdvanced: true,
        },
      },
    },
  ],
});

/**
 * Being flipped is a state with two sides, so it is declared as conditions and actions and not
 * under values, which would add an expression and operators. The actions are no toggles: the yes
 * or no that they take is the wanted state, where yes flips the object and no flips it back. To
 * turn the state around, events have to check the condition first.
 */
const flippable = capability('Flippable', 'Flippable', {
  name: 'Flippable capability',
  defaultName: 'Flippable',
  help: 'Flip an object horizontally or vertically.',
  icon: 'res/actions/flipX24.png',
  sections: [
    {
      group: 'Effects',
      icon: 'res/actions/flipX24.png',
      conditions: {
        FlippedX: {
          name: 'Horizontally flipped',
          help: 'Check if an object is flipped horizontally.',
          sentence: '{object} is horizontally flipped',
          call: 'isFlippedX',
        },
        FlippedY: {
          name: 'Vertically flipped',
          help: 'Check if an object is flipped vertically.',
          sentence: '{object} is vertically flipped',
          call: 'isFlippedY',
        },
      },
      actions: {
        FlipX: {
          name: 'Flip the object horizontally',
          help: 'Flip an object horizontally, so that it faces the other way, or flip it back.',
          sentence: 'Flip horizontally {object}: {flip}',
          parameters: { flip: yesNo('Activate flipping') },
          call: 'flipX',
        },
        FlipY: {
          name: 'Flip the object vertically',
          help: 'Flip an object vertically, so that it is upside down, or flip it back.',
          sentence: 'Flip vertically {object}: {flip}',
          parameters: { flip: yesNo('Activate flipping') },
          call: 'flipY',
        },
      },
    },
  ],
});

/**
 * The subject tells the range, while the shorter sentence is what goes into the text of an event;
 * without it the subject would be used there, range included. The range is only told in the texts
 * and not enforced by this record. A value of 128 is about half transparent.
 */
const opacity = capability('Opacity', 'Opacity', {
  name: 'Opacity capability',
  defaultName: 'Opacity',
  help: 'Make an object more or less transparent.',
  icon: 'res/actions/opacity24.png',
  sections: [
    {
      group: 'Visibility',
      icon: 'res/actions/opacity24.png',
      values: {
        Value: {
          name: 'Opacity',
          subject: 'the opacity, from 0 (transparent) to 255 (opaque)',
          sentence: 'the opacity',
          value: { type: 'number', label: 'Opacity (0-255)' },
          get: 'getOpacity',
          set: 'setOpacity',
        },
      },
    },
  ],
});

/**
 * The name and the index are two ways to reach the same choice of animation. The name returns a
 * text, but its operand has a parameter type of its own, so type and value.type differ on purpose.
 * The duration stands under numbers because it can only be read: it gets an expression, with no
 * condition or action. The key PlayAnimation belongs to the action that resumes a paused
 * animation, so go by its call and not by its key.
 */
const animatable = capability('Animatable', 'Animatable', {
  name: 'Animatable capability',
  defaultName: 'Animation',
  help: 'Play, pause and choose the animations of an object.',
  icon: 'res/actions/animation24.png',
  sections: [
    {
      group: 'Animations and images',
      icon: 'res/actions/animation24.png',
      values: {
        Name: {
          name: 'Animation (by name)',
          subject: 'the animation played by the object',
          sentence: 'the animation',
          type: 'string',
          value: { type: 'objectAnimationName', label: 'Animation name' },
          get: 'getAnimationName',
          set: 'setAnimationName',
        },
        Index: {
          name: 'Animation (by number)',
          subject: 'the number of the animation played by the object (as in its list of animations)',
          sentence: 'the number of the animation',
          get: 'getAnimationIndex',
          set: 'setAnimationIndex',
        },
        SpeedScale: {
          name: 'Animation speed scale',
          subject: 'the animation speed scale (1 = the default speed, >1 = faster and <1 = slower)',
          sentence: 'the animation speed scale',
          value: { type: 'number', label: 'Speed scale' },
          get: 'getAnimationSpeedScale',
          set: 'setAnimationSpeedScale',
        },
        ElapsedTime: {
          name: 'Animation elapsed time',
          subject: 'the time since the animation has started, in seconds',
          sentence: 'the animation elapsed time',
          value: { type: 'number', label: 'Elapsed time (in seconds)' },
          get: 'getAnimationElapsedTime',
          set: 'setAnimationElapsedTime',
          isAdvanced: true,
        },
      },
      conditions: {
        HasAnimationEnded: {
          name: 'Animation finished',
          help: 'Check if the animation has played to its end. A looping animation never ends.',
          sentence: 'The animation of {object} is finished',
          call: 'hasAnimationEnded',
        },
        IsAnimationPaused: {
          name: 'Animation paused',
          help: 'Check if the animation of an object is paused.',
          sentence: 'The animation of {object} is paused',
          call: 'isAnimationPaused',
        },
      },
      actions: {
        PauseAnimation: {
          name: 'Pause the animation',
          help: 'Pause the animation of the object.',
          sentence: 'Pause the animation of {object}',
          call: 'pauseAnimation',
        },
        PlayAnimation: {
          name: 'Resume the animation',
          help: 'Let the paused animation of the object continue.',
          sentence: 'Resume the animation of {object}',
          call: 'resumeAnimation',
        },
      },
      numbers: {
        Duration: {
          name: 'Animation duration',
          help: 'Return how long the animation lasts, in seconds.',
          call: 'getAnimationDuration',
        },
      },
    },
  ],
});

/**
 * Shared by the condition and the actions, so that an effect is chosen in the same way in each of
 * them.
 */
const effectName: Parameter = { type: 'objectEffectName', label: 'Effect name' };
/**
 * Comes after the effect in the actions that use it, since a property name has a meaning only
 * within the chosen effect. Parameters are declared in the order of their keys, so moving it would
 * change the order of the arguments as well.
 */
const effectParameter: Parameter = { type: 'objectEffectParameterName', label: 'Property name' };

/**
 * There is one action for each kind of property, number, text or yes and no, and they differ in
 * the type of the new value and in the function called. Colors go through the text action. The
 * sentences name the property before the effect although the parameters start with the effect;
 * this works because braces are matched by name, not by position. EnableEffect also disables,
 * depending on its yes or no.
 */
const effects = capability('Effect', 'Effect', {
  name: 'Effect capability',
  defaultName: 'Effect',
  help: 'Turn the visual effects of an object on and off, and change their properties.',
  icon: 'res/actions/effect_black.svg',
  sections: [
    {
      group: 'Effects',
      icon: 'res/actions/effect_black.svg',
      conditions: {
        IsEffectEnabled: {
          name: 'Effect is enabled',
          help: 'Check if an effect of an object is enabled.',
          sentence: 'The effect {effect} of {object} is enabled',
          parameters: { effect: effectName },
          call: 'isEffectEnabled',
        },
      },
      actions: {
        EnableEffect: {
          name: 'Enable an object effect',
          help: 'Enable or disable an effect of an object.',
          sentence: 'Enable the effect {effect} of {object}: {enable}',
          parameters: { effect: effectName, enable: yesNo('Enable?') },
          call: 'enableEffect',
        },
        SetEffectDoubleParameter: {
          name: 'Effect property (number)',
          help: 'Change a number of an effect.',
          sentence: 'Set {property} to {value} for the effect {effect} of {object}',
          parameters: { effect: effectName, property: effectParameter, value: number('New value') },
          call: 'setEffectDoubleParameter',
        },
        SetEffectStringParameter: {
          name: 'Effect property (text)',
          help: 'Change a text or a color of an effect.',
          sentence: 'Set {property} to {value} for the effect {effect} of {object}',
          parameters: { effect: effectName, property: effectParameter, value: text('New value') },
          call: 'setEffectStringParameter',
        },
        SetEffectBooleanParameter: {
          name: 'Effect property (yes or no)',
          help: 'Switch something in an effect on or off.',
          sentence: 'Enable {property} for the effect {effect} of {object}: {value}',
          parameters: { effect: effectName, property: effectParameter, value: yesNo('Enable?') },
          call: 'setEffectBooleanParameter',
        },
      },
    },
  ],
});

/**
 * The type makes this value a text, and as no operand is described, the operand takes the same
 * type. The actionName renames the action alone; the expression and the condition keep the name
 * Text.
 */
const textContainer = capability('TextContainer', 'TextContainer', {
  name: 'Text capability',
  defaultName: 'Text',
  help: 'Read and change the text that an object shows.',
  icon: 'res/conditions/text24_black.png',
  sections: [
    {
      group: 'Text',
      icon: 'res/conditions/text24_black.png',
      values: {
        Value: {
          name: 'Text',
          subject: 'the text',
          type: 'string',
          get: 'getText',
          set: 'setText',
          actionName: 'Change the text',
        },
      },
    },
  ],
});

/**
 * The constants above are not exported, so this list is the only way to reach them: a new
 * capability has to be added here too.
 */
export const capabilities = [resizable, scalable, flippable, opacity, animatable, effects, textContainer];
