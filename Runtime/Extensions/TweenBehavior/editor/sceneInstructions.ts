import { color, expression, yesNo } from '@core/tables/parameters';
import type { Section } from '@core/tables/sections';
import {
  easing,
  exponential,
  from,
  icons,
  largeIcon,
  layer,
  legacyEasing,
  milliseconds,
  objectTween,
  sceneTween,
  seconds,
  to,
} from './sharedRows';

const place = { group: 'Scene Tweens', ...icons };

export const sceneInstructions: Section[] = [
  {
    ...place,
    tools: 'tween',
    conditions: {
      SceneTweenExists: {
        name: 'Scene tween exists',
        help: 'Check if the scene tween exists.',
        sentence: 'Scene tween {sceneTween} exists',
        parameters: { sceneTween },
        call: 'sceneTweenExists',
      },
      SceneTweenIsPlaying: {
        name: 'Scene tween is playing',
        help: 'Check if the scene tween is currently playing.',
        sentence: 'Scene tween {sceneTween} is playing',
        parameters: { sceneTween },
        call: 'sceneTweenIsPlaying',
      },
      SceneTweenHasFinished: {
        name: 'Scene tween finished playing',
        help: 'Check if the scene tween has finished playing.',
        sentence: 'Scene tween {sceneTween} has finished playing',
        parameters: { sceneTween },
        call: 'sceneTweenHasFinished',
      },
    },
    actions: {
      TweenSceneVariableNumber: {
        name: 'Tween a number in a scene variable',
        help: "Tweens a scene variable's numeric value from one number to another.",
        sentence:
          'Tween variable {variableToTween} from {initialValue} to {finalValue} over {milliseconds}ms with easing {legacyEasing} as {sceneTween}',
        parameters: {
          sceneTween,
          variableToTween: { type: 'scenevar', label: 'The variable to tween' },
          initialValue: expression('Initial value'),
          finalValue: expression('Final value'),
          milliseconds,
          legacyEasing,
        },
        isHidden: true,
        call: 'tweenVariableNumber',
      },
      TweenSceneVariableNumber2: {
        name: 'Tween a number in a scene variable',
        help: "Tweens a scene variable's numeric value from its current value to a new one.",
        sentence:
          'Tween variable {variableToTween} to {finalValue} over {milliseconds}ms with easing {legacyEasing} as {sceneTween}',
        parameters: {
          sceneTween,
          variableToTween: { type: 'scenevar', label: 'The variable to tween' },
          finalValue: expression('Final value'),
          milliseconds,
          legacyEasing,
        },
        isHidden: true,
        call: 'tweenVariableNumber2',
      },
      TweenSceneVariableNumber3: {
        name: 'Tween a number in a scene variable',
        help: "Tweens a scene variable's numeric value from its current value to a new one.",
        sentence:
          'Tween variable {variableToTween} to {finalValue} with easing {easing} over {seconds} seconds as {sceneTween}',
        parameters: {
          sceneTween,
          variableToTween: { type: 'scenevar', label: 'The variable to tween' },
          finalValue: expression('Final value'),
          easing,
          seconds,
        },
        call: 'tweenVariableNumber3',
      },
      AddLayoutValueTween: {
        name: 'Tween a scene value',
        help: 'Tweens a scene value that can be use with the expression Tween::Value.',
        sentence:
          'Tween the value from {from} to {to} with easing {easing} over {seconds} seconds as {objectTween}',
        parameters: { objectTween, from, to, easing, seconds, exponential },
        isAdvanced: true,
        call: 'addLayoutValueTween',
      },
      AddLayerValueTween: {
        name: 'Tween a layer value',
        help: 'Tweens a layer value that can be use with the expression Tween::Value.',
        sentence:
          'Tween the value of {layer} from {from} to {to} with easing {easing} over {seconds} seconds as {objectTween}',
        parameters: { objectTween, from, to, easing, seconds, exponential, layer },
        isAdvanced: true,
        call: 'addLayerValueTween',
      },
      TweenCameraPosition: {
        name: 'Tween the camera position',
        help: 'Tweens the camera position from the current one to a new one.',
        sentence:
          'Tween camera on layer {layer} to {targetXPosition};{targetYPosition} over {milliseconds}ms with easing {legacyEasing} as {sceneTween}',
        parameters: {
          sceneTween,
          targetXPosition: expression('Target X position'),
          targetYPosition: expression('Target Y position'),
          layer,
          milliseconds,
          legacyEasing,
        },
        isHidden: true,
        call: 'tweenCamera',
      },
      TweenCameraPosition2: {
        name: 'Tween the camera position',
        help: 'Tweens the camera position from the current one to a new one.',
        sentence:
          'Tween camera on layer {layer} to {targetXPosition};{targetYPosition} with easing {easing} over {seconds} seconds as {sceneTween}',
        parameters: {
          sceneTween,
          targetXPosition: expression('Target X position'),
          targetYPosition: expression('Target Y position'),
          layer,
          easing,
          seconds,
        },
        call: 'tweenCamera2',
      },
      TweenCameraZ: {
        name: 'Tween the camera Z position',
        help: 'Tweens the camera Z position from the current one to a new one.',
        sentence:
          'Tween the Z position of camera on layer {layer} to {targetZPosition} with easing {easing} over {seconds} seconds as {sceneTween}',
        parameters: { sceneTween, targetZPosition: expression('Target Z position'), layer, easing, seconds },
        call: 'tweenCameraZ',
      },
      TweenCameraZoom: {
        name: 'Tween the camera zoom',
        help: 'Tweens the camera zoom from the current zoom factor to a new one.',
        sentence:
          'Tween the zoom of camera on layer {layer} to {targetZoom} over {milliseconds}ms with easing {legacyEasing} as {sceneTween}',
        parameters: { sceneTween, targetZoom: expression('Target zoom'), layer, milliseconds, legacyEasing },
        isHidden: true,
        call: 'tweenCameraZoom',
      },
      TweenCameraZoom2: {
        name: 'Tween the camera zoom',
        help: 'Tweens the camera zoom from the current zoom factor to a new one.',
        sentence:
          'Tween the zoom of camera on layer {layer} to {targetZoom} with easing {easing} over {seconds} seconds as {sceneTween}',
        parameters: { sceneTween, targetZoom: expression('Target zoom'), layer, easing, seconds },
        call: 'tweenCameraZoom2',
      },
      TweenCameraRotation: {
        name: 'Tween the camera rotation',
        help: 'Tweens the camera rotation from the current angle to a new one.',
        sentence:
          'Tween the rotation of camera on layer {layer} to {targetRotation} over {milliseconds}ms with easing {legacyEasing} as {sceneTween}',
        parameters: {
          sceneTween,
          targetRotation: expression('Target rotation (in degrees)'),
          layer,
          milliseconds,
          legacyEasing,
        },
        isHidden: true,
        call: 'tweenCameraRotation',
      },
      TweenCameraRotation2: {
        name: 'Tween the camera rotation',
        help: 'Tweens the camera rotation from the current angle to a new one.',
        sentence:
          'Tween the rotation of camera on layer {layer} to {targetRotation} with easing {easing} over {seconds} seconds as {sceneTween}',
        parameters: {
          sceneTween,
          targetRotation: expression('Target rotation (in degrees)'),
          layer,
          easing,
          seconds,
        },
        call: 'tweenCameraRotation2',
      },
      TweenNumberEffectPropertyTween: {
        name: 'Tween number effect property',
        help: 'Tweens a number effect property from its current value to a new one.',
        sentence:
          'Tween the property {propertyName} for effect {effectName} of {layer} to {to} with easing {easing} over {seconds} seconds as {sceneTween}',
        parameters: {
          sceneTween,
          to,
          layer,
          effectName: { type: 'layerEffectName', label: 'Effect name' },
          propertyName: { type: 'layerEffectParameterName', label: 'Property name' },
          easing,
          seconds,
        },
        call: 'tweenNumberEffectPropertyTween',
      },
      TweenColorEffectPropertyTween: {
        name: 'Tween color effect property',
        help: 'Tweens a color effect property from its current value to a new one.',
        sentence:
          'Tween the color property {propertyName} for effect {effectName} of {layer} to {toColor} with easing {easing} over {seconds} seconds as {sceneTween}',
        parameters: {
          sceneTween,
          toColor: color('To color'),
          layer,
          effectName: { type: 'layerEffectName', label: 'Effect name' },
          propertyName: { type: 'layerEffectParameterName', label: 'Property name' },
          easing,
          seconds,
        },
        call: 'tweenColorEffectPropertyTween',
      },
      PauseSceneTween: {
        name: 'Pause a scene tween',
        help: 'Pause the running scene tween.',
        sentence: 'Pause the scene tween {sceneTween}',
        parameters: { sceneTween },
        call: 'pauseSceneTween',
      },
      StopSceneTween: {
        name: 'Stop a scene tween',
        help: 'Stop the running scene tween.',
        sentence: 'Stop the scene tween {sceneTween} (jump to the end: {jumpToTheEnd})',
        parameters: { sceneTween, jumpToTheEnd: yesNo('Jump to the end') },
        call: 'stopSceneTween',
      },
      ResumeSceneTween: {
        name: 'Resume a scene tween',
        help: 'Resume the scene tween.',
        sentence: 'Resume the scene tween {sceneTween}',
        parameters: { sceneTween },
        call: 'resumeSceneTween',
      },
      RemoveSceneTween: {
        name: 'Remove a scene tween',
        help: 'Remove the scene tween. Call this when the tween is no longer needed to free memory.',
        sentence: 'Remove the scene tween {sceneTween}',
        parameters: { sceneTween },
        call: 'removeSceneTween',
      },
    },
  },
  {
    ...icons,
    group: 'Scene Tweens',
    icon: largeIcon,
    tools: 'tween',
    values: {
      Progress: {
        name: 'Tween progress',
        subject: 'the progress of a tween (between 0.0 and 1.0)',
        sentence: 'the progress of the scene tween {sceneTween}',
        parameters: { sceneTween },
        get: 'getProgress',
      },
    },
    numbers: {
      Value: {
        name: 'Tween value',
        help: 'Return the value of a tween. It is always 0 for tweens with several values.',
        parameters: { sceneTween },
        call: 'getValue',
      },
    },
  },
];
