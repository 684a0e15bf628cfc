/*
 * Runs a table of four rows through the core library: content gets the defaults, is changed by
 * texts, and is read back as property descriptors. The tests share one behavior, but each passes
 * its own content.
 */
import { expect, test } from 'vitest';
import { createCoreLibrary } from '../initialize';
import { withPropertyTable } from './propertyTable';

const vn = createCoreLibrary();
const behavior = withPropertyTable(new vn.BehaviorJsImplementation(), vn, [
  { name: 'speed', type: 'number', value: 0.12, label: 'Speed' },
  { name: 'isFast', type: 'boolean', value: true, label: 'Fast' },
  {
    name: 'mood',
    type: 'string',
    value: 'calm',
    label: 'Mood',
    choices: [
      ['calm', 'Calm'],
      ['wild', 'Wild'],
    ],
  },
  { name: 'sound', type: 'resource', value: '', label: 'Sound', extraInfo: 'audio' },
]);
const valueOf = (content: InstanceType<typeof vn.SerializerElement>, name: string) =>
  behavior.propertiesOf(content).get(name).getValue();

// Parsing skips the leading space and stops at the unit, so " 3.5e2 px" gives 350. A refused text
// leaves the default, 0.12. "absent" is accepted because the row doesn't set `acceptsOnlyChoices`.
test.each([
  ['speed', ' 3.5e2 px', true, '350'],
  ['speed', 'abc', false, '0.12'],
  ['speed', '', false, '0.12'],
  ['isFast', '0', true, 'false'],
  ['isFast', 'TRUE', true, 'false'],
  ['isFast', '1', true, 'true'],
  ['mood', 'absent', true, 'absent'],
  ['sound', 'horn.wav', true, 'horn.wav'],
])('%s set to "%s"', (name, value, isAccepted, kept) => {
  const content = new vn.SerializerElement();
  behavior.fillContent(content);
  expect(behavior.changeProperty(content, name, value)).toBe(isAccepted);
  expect(valueOf(content, name)).toBe(kept);
  // One child per row: a change overwrites the child that the defaults made.
  expect(content.getChildrenCount()).toBe(4);
});

test('content from before a property existed shows its default value', () => {
  expect(valueOf(new vn.SerializerElement({ speed: 5000 }), 'speed')).toBe('5000');
  // The content has no such child, so the row's own value is shown.
  expect(valueOf(new vn.SerializerElement({ speed: 5000 }), 'isFast')).toBe('true');
});

test('properties say how they are chosen', () => {
  const properties = [...behavior.propertiesOf(new vn.SerializerElement()).items.values()];
  // A string row with choices is described as a Choice.
  expect(properties.map(({ type }) => type)).toEqual(['Number', 'Boolean', 'Choice', 'resource']);
  expect(properties[2]?.choices.items.map(({ label }) => label)).toEqual(['Calm', 'Wild']);
  expect(properties[3]?.extraInfo.items).toEqual(['audio']);
});
