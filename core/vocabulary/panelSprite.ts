/*
 * Describes the panel sprite as plain data, with one object type whose image and color actions
 * come ready-made from the shared entries.
 */
import { PanelSpriteObject } from '../model/objects/PanelSpriteObject';
import type { ExtensionDeclaration } from './declarations';
import { setImage, setTint } from './entries';

const icon = 'JsPlatform/Extensions/panel_sprite.svg';
/**
 * Serves both the extension and its object, so a change here alters the two descriptions together.
 */
const help = 'An image whose borders keep their width when it gets larger, for buttons, panels and bars.';

export const panelSprite: ExtensionDeclaration = {
  name: 'PanelSpriteObject',
  fullName: 'Panel sprite',
  help,
  category: 'User interface',
  icon,
  helpPath: '/objects/panel_sprite',
  hasPrefix: true,
  objects: {
    PanelSprite: {
      name: 'Panel sprite',
      help,
      icon,
      category: 'User interface',
      helpPath: '/objects/panel_sprite',
      assetStoreTag: '9patch',
      behaviors: [
        'ResizableCapability::ResizableBehavior',
        'OpacityCapability::OpacityBehavior',
        'EffectCapability::EffectBehavior',
      ],
      // A factory and not an instance: each call builds a new PanelSpriteObject, so that two
      // panels need not share one configuration.
      configuration: () => new PanelSpriteObject(),
      sections: [
        {
          group: 'Image',
          icon,
          actions: {
            SetImage: setImage,
            SetColor: setTint,
          },
        },
      ],
    },
  },
};
