/*
 * Describes an extension with four small behaviors as JSON, built from the same event helpers as
 * the games. Each behavior pairs properties, which can be set per object, with functions that the
 * engine calls at fixed moments. The events use those properties by their bare names, so renaming
 * one means changing the expressions too.
 */
import type { JsonRecord } from '@core/serialization/json';
import { action, always, when } from '@core/testing/writeEvents';
import { compareObjectTimer } from '../instructions';

/**
 * The default is stored as text, even though the type is Number.
 */
const number = (name: string, value: number, label: string, unit: string): JsonRecord => ({
  name,
  type: 'Number',
  value: String(value),
  label,
  unit,
});
/**
 * The name decides when the events run: once for onCreated, in each frame before or after the
 * scene's events for the other two.
 */
const whenever = (name: string, ...events: JsonRecord[]): JsonRecord => ({ name, events });

/**
 * StraightFlight gives its force anew in each frame, so a changed Speed or Direction works at
 * once. ShortLife needs its timer started in onCreated before it can compare the age. StayOnScreen
 * works after the scene's events, to correct what these have moved: on a screen from 0 to 800, an
 * object 50 wide stops at X = 750.
 */
const behaviors: JsonRecord[] = [
  {
    name: 'StraightFlight',
    fullName: 'Straight flight',
    description: 'Flies on in one direction: up at -90°, down at 90°.',
    propertyDescriptors: [
      number('Speed', 300, 'Speed', 'PixelSpeed'),
      number('Direction', 90, 'Direction', 'DegreeAngle'),
    ],
    eventsFunctions: [
      whenever('doStepPreEvents', always(action('AddForceAngle', 'Object', 'Direction', 'Speed', '0'))),
    ],
  },
  {
    name: 'ShortLife',
    fullName: 'Short life',
    description: 'Disappears after a while, such as an explosion.',
    propertyDescriptors: [number('Duration', 0.4, 'Duration', 'Second')],
    eventsFunctions: [
      whenever('onCreated', always(action('ResetObjectTimer', 'Object', '"Age"'))),
      whenever(
        'doStepPreEvents',
        when([compareObjectTimer('Object', '"Age"', '>', 'Duration')], [action('Delete', 'Object')]),
      ),
    ],
  },
  {
    name: 'StayOnScreen',
    fullName: 'Stay on the screen',
    description: 'Stops at the edges of the screen.',
    eventsFunctions: [
      whenever(
        'doStepPostEvents',
        always(
          action(
            'SetX',
            'Object',
            '=',
            'Clamp(Object.X(), CameraBorderLeft(), CameraBorderRight() - Object.Width())',
          ),
          action(
            'SetY',
            'Object',
            '=',
            'Clamp(Object.Y(), CameraBorderTop(), CameraBorderBottom() - Object.Height())',
          ),
        ),
      ),
    ],
  },
  {
    name: 'Scrolling',
    fullName: 'Scrolling',
    description: 'Lets a tiled picture move down forever, such as the stars that a ship passes.',
    objectType: 'TiledSpriteObject::TiledSprite',
    propertyDescriptors: [number('Speed', 40, 'Speed', 'PixelSpeed')],
    eventsFunctions: [
      whenever(
        'doStepPreEvents',
        always(action('TiledSpriteObject::TiledSprite::SetYOffset', 'Object', '-', 'Speed * TimeDelta()')),
      ),
    ],
  },
];

/** How things move in space, as behaviors that users can open and change. */
export const spaceBehaviors: JsonRecord = {
  name: 'SpaceBehaviors',
  fullName: 'Space behaviors',
  shortDescription: 'How ships, lasers and meteors move.',
  version: '1.0.0',
  category: 'Movement',
  eventsFunctions: [],
  eventsBasedBehaviors: behaviors,
  eventsBasedObjects: [],
};
