/*
 * Holds event sheets as plain JSON records in the shape that an events list takes in its `load`.
 * Two small builders write the common case, and events with other fields are spelled out by hand.
 * The records refer to scenes, objects, variables, layers and resources only by name, so a name
 * changed in the rich project has to be changed here as well.
 */
import type { JsonRecord } from '../serialization/json';
import { eventTypes } from '../tables/eventTypes';

/**
 * Parameters are matched by position, so blank ones have to keep their place. Flags such as
 * `inverted` or `awaited` cannot be given here; instructions that need them are written out as
 * records.
 */
const instruction = (type: string, ...parameters: string[]): JsonRecord => ({
  type: { value: type },
  parameters,
});

/**
 * `more` is spread last: it adds fields such as `variables`, `events` or `disabled`, and would
 * replace `conditions` or `actions` if it had them.
 */
const when = (conditions: JsonRecord[], actions: JsonRecord[], more: JsonRecord = {}): JsonRecord => ({
  type: eventTypes.standard,
  conditions,
  actions,
  ...more,
});

export const menuEvents: JsonRecord[] = [
  when([instruction('KeyPressed', '', '"Space"')], [instruction('Scene', '', '"Shore"', 'yes')]),
];

/** One event of each kind, which name what the scene has. */
export const shoreEvents: JsonRecord[] = [
  { type: eventTypes.comment, comment: 'Gulls are always hungry.', textColor: '1;2;3' },
  { type: eventTypes.link, target: 'Weather' },
  {
    type: eventTypes.group,
    name: 'Gulls',
    source: '',
    parameters: [],
    events: [
      when(
        [
          {
            type: { value: 'BuiltinCommonInstructions::Or' },
            parameters: [],
            subInstructions: [
              { type: { value: 'Collision', inverted: true }, parameters: ['Gull', 'Keeper'] },
              instruction('NumberObjectVariable', 'Gull', 'Hunger', '>', 'Wind + Score'),
            ],
          },
        ],
        [
          { type: { value: 'Wait', awaited: true }, parameters: ['0.5'] },
          instruction('SetNumberObjectVariable', 'Animals', 'Hunger', '+', 'Keeper.Health'),
          instruction('ChangeAnimationName', 'Gull', '=', '"Fly"'),
          instruction('Harbor::SoundHorn', '', '2', 'Keeper', ''),
        ],
        {
          variables: [{ name: 'Count', type: 'number', value: 1 }],
          events: [when([], [instruction('SetNumberVariable', 'Count', '+', '1')], { disabled: true })],
        },
      ),
      { type: eventTypes.else, conditions: [], actions: [instruction('Delete', 'Crab')] },
    ],
  },
  { type: eventTypes.while, whileConditions: [instruction('NumberVariable', 'Wind', '<', '5')], actions: [] },
  { type: eventTypes.repeat, repeatExpression: 'Score / 2', loopIndexVariable: 'Wind', actions: [] },
  { type: eventTypes.forEach, object: 'Animals', orderBy: 'Animals.Hunger', folded: true },
  {
    type: eventTypes.forEachChildVariable,
    iterableVariable: 'Visitors',
    valueIteratorVariable: 'Wind',
    keyIteratorVariable: 'PlayerName',
  },
  {
    type: eventTypes.jsCode,
    inlineCode: ['for (const boat of objects)', '  boat.setX(0);'],
    parameterObjects: 'Boat',
    useStrict: true,
    eventsSheetExpanded: true,
  },
];

/**
 * The inner quotes belong to the parameter: `"Storm"` is a text expression that names the external
 * layout.
 */
export const externalEvents: JsonRecord[] = [
  when(
    [instruction('DepartScene', '')],
    [instruction('CreateObjectsFromExternalLayout', '', '"Storm"', '0', '0', '0')],
  ),
];

export const soundHornEvents: JsonRecord[] = [
  {
    type: eventTypes.repeat,
    repeatExpression: 'Times',
    actions: [instruction('PlaySound', '', 'audio', '', '', '')],
  },
];

/**
 * Reads one property through a `SharedProperty` call on the behavior and the other, `Draught`, by
 * its bare name.
 */
export const floatingEvents: JsonRecord[] = [
  when([], [instruction('SetY', 'Object', '=', 'Object.Behavior::SharedPropertySeaLevel() - Draught')]),
];

export const boatEvents: JsonRecord[] = [when([], [instruction('Hide', 'Sail')])];
