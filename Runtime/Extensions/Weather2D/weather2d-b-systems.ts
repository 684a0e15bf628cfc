/** The weather that is made of specks. */
import { registerExtensionCallbacks } from '@runtime/engine';
import { PixiContainerRenderer } from '@runtime/pixi';
import { Sprite, Texture } from 'pixi.js';
import './internal/glowingSpecks';
import './internal/precipitation';
import { getSceneWeather } from './weather2d-a-core';

/** Lightning lights the whole scene, whether or not it rains. */
const flash = new Sprite({ texture: Texture.WHITE, tint: 0xe4ebff });

registerExtensionCallbacks('Weather2D', {
  onBeforeDraw(scene) {
    flash.alpha = getSceneWeather(scene).getLightning() * 0.55;
    if (flash.alpha < 0.01 || !(scene.renderer instanceof PixiContainerRenderer)) return;
    flash.setSize(scene.getGame().getResolutionWidth(), scene.getGame().getResolutionHeight());
    scene.renderer.view.addChild(flash);
  },
  onAfterDraw: () => flash.removeFromParent(),
});
