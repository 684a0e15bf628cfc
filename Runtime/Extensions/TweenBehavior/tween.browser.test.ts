import { action, condition } from '@core/testing/writeEvents';
import { loadExtensions, plainImage, playCases, sprite } from '../../testing/playCases';
import * as threeDimensions from '../3D/JsExtension';
import * as effects from '../Effects/JsExtension';
import * as extension from './JsExtension';

loadExtensions(extension, effects, threeDimensions);

const linear = '"linear"';
const scene = (name: string, ...values: string[]) => action(`Tween::${name}`, '"a"', ...values);
const box = (name: string, ...values: string[]) =>
  action(`Tween::TweenBehavior::${name}`, 'Box', 'Tween', '"a"', ...values);
const boxIs = (name: string) => condition(`Tween::TweenBehavior::${name}`, 'Box', 'Tween', '"a"');
const outline = {
  name: 'Line',
  effectType: 'Effects::Outline',
  doubleParameters: { thickness: 0 },
  stringParameters: { color: '0;0;0' },
};

/** Half of a second has passed for a tween that started in the first frame. */
const frames = 31;

playCases(
  {
    resources: [plainImage('white', '#fff')],
    scene: {
      objects: [
        {
          ...sprite('Box', 'white', { name: 'Tween', type: 'Tween::TweenBehavior' }),
          variables: [{ name: 'Life', type: 'number', value: 10 }],
          effects: [outline],
        },
      ],
      instances: [{ name: 'Box', x: 100, y: 100 }],
    },
  },
  [
    { title: 'eases two values', frames: 1, values: [['Tween::Ease("easeInQuad", 10, 20, 0.5)', 12.5]] },
    {
      title: 'a scene variable',
      actions: { 1: [scene('TweenSceneVariableNumber3', 'Score', '100', linear, '1')] },
      frames,
      values: [
        ['Score', 50],
        ['Tween::Progress("a")', 0.5],
        [condition('Tween::SceneTweenIsPlaying', '"a"'), true],
      ],
    },
    {
      title: 'older actions take milliseconds',
      actions: {
        1: [
          scene('TweenSceneVariableNumber', 'Score', '10', '30', '1000', linear),
          action('Tween::AddObjectVariableTween2', 'Box', 'Tween', '"a"', 'Life', '20', linear, '1000', 'no'),
        ],
      },
      frames,
      values: [
        ['Score', 20],
        ['Box.Life', 15],
      ],
    },
    {
      title: 'goes on while events start it in each frame',
      everyFrame: [
        scene('TweenSceneVariableNumber3', 'Score', '100', '"easeInQuad"', '1'),
        box('AddObjectPositionXTween', '0', linear, '1', 'no'),
        box('AddObjectPositionXTween', '200', '"easeInQuad"', '1', 'no'),
      ],
      frames,
      values: [
        ['Score', 25],
        ['Box.X()', 125],
      ],
    },
    {
      title: 'an exponential value',
      actions: { 1: [scene('AddLayoutValueTween', '1', '100', linear, '1', 'yes')] },
      frames,
      values: [['Tween::Value("a")', 10]],
    },
    {
      title: 'the camera',
      actions: {
        1: [
          scene('TweenCameraPosition2', '500', '100', '', linear, '1'),
          action('Tween::TweenCameraZoom2', '"b"', '4', '', linear, '1'),
        ],
      },
      frames,
      values: [
        ['CameraX()', 450],
        ['CameraY()', 200],
        ['CameraZoom()', 2],
        ['Tween::Value("a")', 0],
      ],
    },
    {
      title: 'pauses and resumes',
      actions: {
        1: [scene('TweenSceneVariableNumber3', 'Score', '60', linear, '1')],
        11: [scene('PauseSceneTween')],
        21: [scene('ResumeSceneTween')],
      },
      frames,
      values: [['Score', 20]],
    },
    {
      title: 'stops where it is',
      actions: {
        1: [box('AddObjectPositionXTween', '160', linear, '1', 'no')],
        11: [box('StopTween', 'no')],
      },
      frames,
      values: [
        ['Box.X()', 110],
        [boxIs('HasFinished'), true],
      ],
    },
    {
      title: 'jumps to its end, and is removed',
      actions: {
        1: [box('AddObjectAngleTween', '90', linear, '1', 'no')],
        5: [box('StopTween', 'yes'), box('RemoveTween')],
      },
      frames,
      values: [
        ['Box.Angle()', 90],
        [boxIs('Exists'), false],
      ],
    },
    {
      title: 'ends exactly on time',
      actions: { 1: [box('AddObjectPositionTween', '7', '9', '"easeOutBack"', '0.5', 'no')] },
      frames,
      values: [
        ['Box.X()', 7],
        ['Box.Y()', 9],
        [boxIs('HasFinished'), true],
      ],
    },
    {
      title: 'scales around the center',
      actions: { 1: [box('AddObjectScaleTween', '3', linear, '1', 'no', 'yes')] },
      frames,
      values: [
        ['Box.X()', 80],
        ['Box.Width()', 80],
      ],
    },
    {
      title: 'the color',
      actions: { 1: [box('AddObjectColorTween', '"255;0;0"', linear, '1', 'no')] },
      frames,
      colors: [[120, 120, [255, 128, 128]]],
    },
    {
      title: 'the tint of a 3D box',
      scene: {
        objects: [
          {
            name: 'Box',
            type: 'Scene3D::Cube3DObject',
            content: {
              ...{ width: 40, height: 40, depth: 40, materialType: 'Basic' },
              ...{ frontFaceResourceName: 'white', frontFaceVisible: true },
            },
            behaviors: [{ name: 'Tween', type: 'Tween::TweenBehavior' }],
          },
        ],
      },
      actions: { 1: [box('AddObjectColorTween', '"255;0;0"', linear, '1', 'no')] },
      frames,
      // A tint takes away light: half of it looks like more.
      colors: [[120, 120, [255, 188, 188]]],
    },
    {
      title: 'effect properties',
      actions: {
        1: [
          box('AddObjectNumberEffectPropertyTween', '8', '"Line"', '"thickness"', linear, '0.1', 'no'),
          action(
            'Tween::TweenBehavior::AddObjectColorEffectPropertyTween',
            'Box',
            'Tween',
            '"b"',
            '"0;255;0"',
            '"Line"',
            '"color"',
            linear,
            '1',
            'no',
          ),
        ],
      },
      frames,
      colors: [[96, 120, [0, 128, 0]]],
    },
    {
      title: 'deletes its object, also without a duration or the property',
      actions: { 1: [box('AddObjectDepthTween', '5', linear, '0', 'yes')] },
      frames: 3,
      values: [['SceneInstancesCount(Box)', 0]],
    },
  ],
);
