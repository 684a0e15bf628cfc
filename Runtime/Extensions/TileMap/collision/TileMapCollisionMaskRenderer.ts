/*
 * Draws the collision mask of a tile map with Pixi, but only in debug mode or in-game edition.
 * Each renderer gets a Graphics of its own.
 */
import { readColor } from '@runtime/engine';
import { PixiObjectRenderer, registerObjectRenderer } from '@runtime/pixi';
import { Graphics } from 'pixi.js';
import { TileMapHelper } from '../helper/TileMapHelper';
import type { TileMapCollisionMaskRuntimeObject } from '../tilemapcollisionmaskruntimeobject';

class TileMapCollisionMaskRenderer extends PixiObjectRenderer<TileMapCollisionMaskRuntimeObject, Graphics> {
  protected updateView(): void {
    const { object, view } = this;
    // Half the unscaled size, as Pixi scales around the pivot: 100 and 50 for a map of 200 by 100.
    view.pivot.set(object.getOriginalWidth() / 2, object.getOriginalHeight() / 2);
    view.scale.set(object.getScaleX(), object.getScaleY());
    const isShown = object.settings.debugMode || object.getGame().options.isInGameEdition;
    // Otherwise the view is cleared, or shapes drawn earlier would stay visible.
    if (object.map && isShown)
      TileMapHelper.updateCanvasCollisionMask(view, object.map, object.settings, readColor);
    else view.clear();
  }
}

registerObjectRenderer<TileMapCollisionMaskRuntimeObject>(
  'TileMap::CollisionMask',
  (object, surroundings) => new TileMapCollisionMaskRenderer(object, surroundings, new Graphics()),
);
