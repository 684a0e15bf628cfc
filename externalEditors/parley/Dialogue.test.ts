/*
 * Tests the operations on dialogues and their file format. `greeting` is shared by several tests,
 * which works because operations return new dialogues and leave it alone. `outline` reduces a
 * dialogue to one line per node, so a check shows titles and links together. The later tests go
 * through `parseDialogue` to see what it fills in, refuses and keeps.
 */
import { expect, test } from 'vitest';
import {
  addNode,
  changeChoice,
  changeNode,
  type Dialogue,
  emptyDialogue,
  formatDialogue,
  parseDialogue,
  removeNode,
  renameNode,
} from './Dialogue';

/** Each node with its answers: "Start → Node, end". */
const outline = ({ nodes }: Dialogue) =>
  nodes.map(({ title, choices }) => `${title} → ${choices.map(({ next }) => next ?? 'end').join(', ')}`);

/**
 * The added node is titled "Node", as that title is still free, so the first answer has a target.
 */
const greeting = changeNode(addNode(emptyDialogue, 300, 0).dialogue, 'Start', {
  text: 'Où vas-tu ? 🐉',
  choices: [
    { text: 'Home', next: 'Node' },
    { text: 'Nowhere', next: null },
  ],
});

test('answers follow their nodes', () => {
  expect(outline(renameNode(greeting, 'Node', ' Home '))).toEqual(['Start → Home, end', 'Home → ']);
  // The title is taken, so the node gets the first free number, starting from 2, and its link
  // follows.
  expect(outline(renameNode(greeting, 'Node', 'Start'))).toEqual(['Start → Start 2, end', 'Start 2 → ']);
  expect(renameNode(greeting, 'Node', ' ')).toEqual(greeting);
  // The answer stays when its target goes, but ends the dialogue.
  expect(outline(removeNode(greeting, 'Node'))).toEqual(['Start → end, end']);
  expect(outline(changeChoice(greeting, 'Start', 1, { next: 'Node' }))[0]).toBe('Start → Node, Node');
  expect(outline(changeChoice(greeting, 'Start', 0, null))[0]).toBe('Start → end');
});

test('nodes that are added at one place can all be seen', () => {
  // The start node is already at 0, 0, so the first added node moves by 24 and the second by 48.
  const { nodes } = addNode(addNode(emptyDialogue, 0, 0).dialogue, 0, 0).dialogue;
  expect(nodes.map(({ x, y }) => [x, y])).toEqual([
    [0, 0],
    [24, 24],
    [48, 48],
  ]);
});

test('a node can be added to one that a file puts out of reach', () => {
  // Parsing limits the coordinates to 1e9 and -1e9. At 1e300, adding 24 would change nothing, and
  // the search for a free place in `addNode` would never end.
  const far = parseDialogue('{"nodes":[{"title":"A","x":1e300,"y":-1e300}]}');
  const { x, y } = far.nodes[0]!;
  expect(addNode(far, x, y).dialogue.nodes[1]).toMatchObject({ x: x + 24, y: y + 24 });
});

test('a dialogue is the same after it was stored, and other files are refused', () => {
  expect(parseDialogue(formatDialogue(greeting))).toEqual(greeting);
  // The link leads to no node and becomes null; the fields that are left out get their defaults.
  expect(parseDialogue('{"nodes":[{"title":"A","choices":[{"next":"gone"}]}]}').nodes).toEqual([
    { title: 'A', text: '', choices: [{ text: '', next: null }], x: 0, y: 0 },
  ]);
  expect(() => parseDialogue('')).toThrow();
});

// In turn: no nodes, a node without a title, answers that aren't a list, a title used twice, and
// another version.
test.each([
  '{"levels":[]}',
  '{"nodes":[{"id":1,"links":[2]}]}',
  '{"nodes":[{"title":"A","choices":{}}]}',
  '{"nodes":[{"title":"A"},{"title":"A"}]}',
  '{"version":2,"nodes":[{"title":"A"}]}',
])('%s is no dialogue', (text) => {
  expect(() => parseDialogue(text)).toThrow('This JSON file holds no dialogue.');
});

test('what other programs have added to a dialogue stays in it', () => {
  // `mood`, `cost` and `author` are unknown to the format. The known fields are all present, so no
  // default is added that would spoil the comparison.
  const nodes = [
    { title: 'A', mood: 'sad', text: '', choices: [{ text: '', next: null, cost: 5 }], x: 0, y: 0 },
  ];
  const dialogue = { version: 1, author: 'Ada', nodes };
  const changed = renameNode(parseDialogue(JSON.stringify(dialogue)), 'A', 'B');
  expect(JSON.parse(formatDialogue(changed))).toEqual({ ...dialogue, nodes: [{ ...nodes[0], title: 'B' }] });
});
