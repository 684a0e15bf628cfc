import { color, layer, number, objects, text, yesNo } from '../tables/parameters';
import type { Value } from '../tables/sections';
import type { ExtensionDeclaration } from './declarations';

const onLayer = { layer: layer() };
const effect = {
  layer: layer(),
  effect: { type: 'layerEffectName', label: 'Effect name' },
};
const effectProperty = {
  ...effect,
  property: { type: 'layerEffectParameterName', label: 'Property name' },
};

const cameraValue = (
  name: string,
  subject: string,
  get: string,
  change: Pick<Value, 'set' | 'action' | 'value'> = {},
): Value => ({
  name,
  subject,
  sentence: `${subject} (layer: {layer})`,
  options: onLayer,
  get,
  ...change,
});

export const camera: ExtensionDeclaration = {
  name: 'BuiltinCamera',
  fullName: 'Layers and cameras',
  help: 'Move, turn and zoom what the player sees, and show or hide layers.',
  category: 'Camera',
  icon: 'res/actions/camera24.png',
  helpPath: '/layers-and-cameras',
  sections: [
    {
      group: '',
      icon: 'res/actions/camera24.png',
      tools: 'camera',
      values: {
        CameraX: cameraValue('Camera center X position', 'the camera X position', 'getCameraX', {
          set: 'setCameraX',
          action: 'CameraX',
        }),
        CameraY: cameraValue('Camera center Y position', 'the camera Y position', 'getCameraY', {
          set: 'setCameraY',
          action: 'CameraY',
        }),
        CameraAngle: cameraValue('Angle of the camera', 'the angle of the camera', 'getCameraRotation', {
          set: 'setCameraRotation',
          action: 'RotateCamera',
          value: { type: 'number', label: 'Angle (in degrees)' },
        }),
        CameraZoom: cameraValue('Camera zoom', 'the zoom of the camera', 'getCameraZoom', {
          set: 'setCameraZoom',
          action: 'ZoomCamera',
          value: { type: 'number', label: 'Zoom (1 is normal, 2 is twice as large)' },
        }),
        CameraWidth: cameraValue(
          'Width of the camera',
          'the width of what the camera shows',
          'getCameraWidth',
        ),
        CameraHeight: cameraValue(
          'Height of the camera',
          'the height of what the camera shows',
          'getCameraHeight',
        ),
      },
      actions: {
        CentreCamera: {
          name: 'Center the camera on an object',
          help: 'Center the camera on an object. To make the camera follow the object, run this in every frame.',
          sentence: 'Center the camera on {object} (layer: {layer})',
          parameters: { object: objects('Object'), layer: layer() },
          call: 'centerOnObject',
        },
        FixCamera: {
          name: 'Keep the camera inside an area',
          help: 'Keep the camera from showing what lies outside a level. Do this in each frame, after the actions that move the camera.',
          sentence:
            'Keep the camera inside the area from {left}; {top} to {right}; {bottom} (layer: {layer})',
          parameters: {
            left: number('X position of the left edge'),
            top: number('Y position of the top edge'),
            right: number('X position of the right edge'),
            bottom: number('Y position of the bottom edge'),
            layer: layer(),
          },
          call: 'clampInside',
        },
      },
      numbers: Object.fromEntries(
        (['Left', 'Top', 'Right', 'Bottom'] as const).map((side) => [
          `CameraBorder${side}`,
          {
            name: `${side} edge of the camera`,
            help: `Return the position of the ${side.toLowerCase()} edge of what the camera shows.`,
            parameters: onLayer,
            call: `getBorder${side}`,
          },
        ]),
      ),
    },
    {
      group: 'Layers',
      icon: 'res/actions/layer_black.svg',
      tools: 'camera',
      context: 'currentContainer',
      values: {
        LayerTimeScale: {
          name: 'Layer time scale',
          subject: 'the time scale of a layer',
          sentence: 'the time scale of the layer {layer}',
          parameters: onLayer,
          value: { type: 'number', label: 'Time scale (1 is normal, 2 is twice as fast)' },
          get: 'getLayerTimeScale',
          set: 'setLayerTimeScale',
          isAdvanced: true,
        },
      },
      conditions: {
        LayerVisible: {
          name: 'Visibility of a layer',
          help: 'Check if a layer is shown.',
          sentence: 'The layer {layer} is visible',
          parameters: onLayer,
          call: 'isLayerVisible',
        },
      },
      actions: {
        ShowLayer: {
          name: 'Show a layer',
          help: 'Show a layer that was hidden.',
          sentence: 'Show the layer {layer}',
          parameters: onLayer,
          call: 'showLayer',
        },
        HideLayer: {
          name: 'Hide a layer',
          help: 'Hide a layer with everything on it. Its objects still move and collide, but cannot be clicked.',
          sentence: 'Hide the layer {layer}',
          parameters: onLayer,
          call: 'hideLayer',
        },
        SetLayerAmbientLightColor: {
          name: 'Ambient light color',
          help: 'Change how dark a lighting layer is where no light object shines, and in which color.',
          sentence: 'Set the ambient light color of the lighting layer {layer} to {color}',
          parameters: { layer: layer(), color: color('Color') },
          call: 'setAmbientLightColor',
          isAdvanced: true,
        },
      },
    },
    {
      group: 'Effects',
      icon: 'res/actions/effect_black.svg',
      tools: 'camera',
      context: 'currentContainer',
      conditions: {
        LayerEffectEnabled: {
          name: 'Layer effect enabled',
          help: 'Check if an effect of a layer is enabled.',
          sentence: 'The effect {effect} on layer {layer} is enabled',
          parameters: effect,
          call: 'isLayerEffectEnabled',
        },
      },
      actions: {
        EnableLayerEffect: {
          name: 'Enable layer effect',
          help: 'Enable or disable an effect of a layer.',
          sentence: 'Enable the effect {effect} on layer {layer}: {enable}',
          parameters: { ...effect, enable: yesNo('Enable?') },
          call: 'enableLayerEffect',
        },
        SetLayerEffectParameter: {
          name: 'Effect property (number)',
          help: 'Change a number of an effect of a layer.',
          sentence: 'Set {property} to {value} for the effect {effect} of layer {layer}',
          parameters: { ...effectProperty, value: number('New value') },
          call: 'setLayerEffectDoubleParameter',
        },
        SetLayerEffectStringParameter: {
          name: 'Effect property (text)',
          help: 'Change a text or a color of an effect of a layer.',
          sentence: 'Set {property} to {value} for the effect {effect} of layer {layer}',
          parameters: { ...effectProperty, value: text('New value') },
          call: 'setLayerEffectStringParameter',
        },
        SetLayerEffectBooleanParameter: {
          name: 'Effect property (yes or no)',
          help: 'Switch something in an effect of a layer on or off.',
          sentence: 'Enable {property} for the effect {effect} of layer {layer}: {value}',
          parameters: { ...effectProperty, value: yesNo('Enable?') },
          call: 'setLayerEffectBooleanParameter',
        },
      },
    },
  ],
};
