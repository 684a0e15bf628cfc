import { z } from 'zod';

/**
 * A branching dialogue, as it is in the project's JSON file and as games read it. It starts with its first node.
 * Dialogues are immutable: every operation returns a new one.
 */
export interface Dialogue {
  version: 1;
  nodes: readonly DialogueNode[];
}

export interface DialogueNode {
  /** Names the node; no other has the same title. */
  title: string;
  /** What is said. */
  text: string;
  /** What can be answered. Without an answer the dialogue ends here. */
  choices: readonly Choice[];
  /** Where the node is in the editor. */
  x: number;
  y: number;
}

export interface Choice {
  /** Empty when the dialogue just goes on. */
  text: string;
  /** The title of the node that follows, or null when the dialogue ends with this answer. */
  next: string | null;
}

export const emptyDialogue: Dialogue = {
  version: 1,
  nodes: [{ title: 'Start', text: '', choices: [], x: 0, y: 0 }],
};

/** Beyond this, adding a few pixels to a number could leave it as it is. */
const farthest = 1e9;
const coordinate = z
  .number()
  .default(0)
  .transform((value) => Math.max(-farthest, Math.min(farthest, value)));

const fileFormat = z.looseObject({
  version: z.literal(1).default(1),
  nodes: z
    .array(
      z.looseObject({
        title: z.string(),
        text: z.string().default(''),
        choices: z
          .array(z.looseObject({ text: z.string().default(''), next: z.string().nullable().default(null) }))
          .default([]),
        x: coordinate,
        y: coordinate,
      }),
    )
    .min(1),
});

/** Reads a dialogue file, and throws when it holds something else. Fields that aren't known here stay in it. */
export function parseDialogue(text: string): Dialogue {
  const { success, data } = fileFormat.safeParse(JSON.parse(text));
  const titles = new Set(data?.nodes.map(({ title }) => title));
  if (!success || titles.size < data.nodes.length) throw new Error('This JSON file holds no dialogue.');
  const nodes = data.nodes.map((node) => ({
    ...node,
    choices: node.choices.map((choice) => ({
      ...choice,
      next: titles.has(choice.next ?? '') ? choice.next : null,
    })),
  }));
  return { ...data, nodes };
}

export const formatDialogue = (dialogue: Dialogue): string => JSON.stringify(dialogue, null, 2);

const uniqueTitle = (wanted: string, others: readonly DialogueNode[]): string => {
  const isTaken = (title: string): boolean => others.some((node) => node.title === title);
  let title = wanted;
  for (let number = 2; isTaken(title); number++) title = `${wanted} ${number}`;
  return title;
};

const mapLinks = (node: DialogueNode, map: (next: string) => string | null): DialogueNode => ({
  ...node,
  choices: node.choices.map((choice) =>
    choice.next === null ? choice : { ...choice, next: map(choice.next) },
  ),
});

/** Nodes added at the same position are offset a little, so that all are visible. */
export function addNode(dialogue: Dialogue, x: number, y: number): { dialogue: Dialogue; title: string } {
  const title = uniqueTitle('Node', dialogue.nodes);
  let aside = 0;
  while (dialogue.nodes.some((node) => node.x === x + aside && node.y === y + aside)) aside += 24;
  const node: DialogueNode = { title, text: '', choices: [], x: x + aside, y: y + aside };
  return { dialogue: { ...dialogue, nodes: [...dialogue.nodes, node] }, title };
}

/** What led to the node ends the dialogue from then on. */
export const removeNode = (dialogue: Dialogue, title: string): Dialogue => ({
  ...dialogue,
  nodes: dialogue.nodes
    .filter((node) => node.title !== title)
    .map((node) => mapLinks(node, (next) => (next === title ? null : next))),
});

export const changeNode = (
  dialogue: Dialogue,
  title: string,
  change: Partial<Omit<DialogueNode, 'title'>>,
): Dialogue => ({
  ...dialogue,
  nodes: dialogue.nodes.map((node) => (node.title === title ? { ...node, ...change } : node)),
});

/** Links follow the node. A title that is taken gets a number. */
export function renameNode(dialogue: Dialogue, title: string, wanted: string): Dialogue {
  const others = dialogue.nodes.filter((node) => node.title !== title);
  const renamed = uniqueTitle(wanted.trim() || title, others);
  return {
    ...dialogue,
    nodes: dialogue.nodes.map((node) => ({
      ...mapLinks(node, (next) => (next === title ? renamed : next)),
      title: node.title === title ? renamed : node.title,
    })),
  };
}

export function changeChoice(
  dialogue: Dialogue,
  title: string,
  index: number,
  change: Partial<Choice> | null,
): Dialogue {
  const choices = dialogue.nodes.find((node) => node.title === title)!.choices;
  return changeNode(dialogue, title, {
    choices: change
      ? choices.map((choice, position) => (position === index ? { ...choice, ...change } : choice))
      : choices.filter((_, position) => position !== index),
  });
}
