import { TiledSpriteObject } from '../model/objects/TiledSpriteObject';
import type { ExtensionDeclaration } from './declarations';
import { setImage, setTint } from './entries';

const icon = 'JsPlatform/Extensions/tiled_sprite.svg';

export const tiledSprite: ExtensionDeclaration = {
  name: 'TiledSpriteObject',
  fullName: 'Tiled sprite',
  help: 'An image that repeats over an area, for grounds, walls and scrolling backgrounds.',
  category: 'General',
  icon,
  helpPath: '/objects/tiled_sprite',
  hasPrefix: true,
  objects: {
    TiledSprite: {
      name: 'Tiled sprite',
      help: 'An image that repeats over an area, for grounds, walls and scrolling backgrounds.',
      icon,
      helpPath: '/objects/tiled_sprite',
      assetStoreTag: 'tiled',
      behaviors: [
        'ResizableCapability::ResizableBehavior',
        'OpacityCapability::OpacityBehavior',
        'EffectCapability::EffectBehavior',
      ],
      configuration: () => new TiledSpriteObject(),
      sections: [
        {
          group: 'Image',
          icon,
          values: {
            XOffset: {
              name: 'Image X offset',
              subject: 'how far the image is shifted on the X axis',
              sentence: 'the image X offset',
              value: { type: 'number', label: 'Offset (in pixels)' },
              get: 'getXOffset',
              set: 'setXOffset',
            },
            YOffset: {
              name: 'Image Y offset',
              subject: 'how far the image is shifted on the Y axis',
              sentence: 'the image Y offset',
              value: { type: 'number', label: 'Offset (in pixels)' },
              get: 'getYOffset',
              set: 'setYOffset',
            },
            ImageScale: {
              name: 'Image scale',
              subject: 'the scale at which the image repeats',
              sentence: 'the image scale',
              value: { type: 'number', label: 'Scale (1 by default)' },
              get: 'getImageScale',
              set: 'setImageScale',
              isAdvanced: true,
            },
          },
          actions: {
            SetImage: setImage,
            SetColor: setTint,
          },
        },
      ],
    },
  },
};
