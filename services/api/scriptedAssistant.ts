/** The model behind the local AI service: what it answers follows from words of the user's message. */
import type { AiAssistantContent, AiFunctionCall, AiRequestError } from '@editor/services/generation';

/** One turn: what the model does next, once the editor has answered the calls of the turn before. */
export interface Turn {
  text?: string;
  reasoning?: string;
  /** The names of tools, with their arguments. */
  calls?: [name: string, args: object][];
  /** What a sub-agent is asked, by the name of the call that launches it. Its answer is the call's output. */
  agent?: { name: 'run_explorer_agent' | 'run_edit_agent'; short_title: string; request: string };
  /** Shown to the user at once: the service answers the call itself. */
  plan?: [title: string, status: 'pending' | 'in_progress' | 'done' | 'voided'][];
  error?: AiRequestError['code'];
}

const bossScene: Turn[] = [
  {
    reasoning: 'The game needs a new scene.',
    text: 'I will add the scene.',
    calls: [['create_scene', { scene_name: 'Boss' }]],
  },
  { text: 'There is a **Boss** scene now.' },
];

/** By the word that asks for it. The first one that is found counts. */
const scripts: Record<string, Turn[]> = {
  plan: [
    {
      text: 'I will do it step by step.',
      plan: [
        ['Add the scene', 'in_progress'],
        ['Count the score', 'pending'],
      ],
    },
    { calls: [['create_scene', { scene_name: 'Arena' }]] },
    {
      plan: [
        ['Add the scene', 'done'],
        ['Count the score', 'in_progress'],
      ],
    },
    {
      calls: [
        [
          'add_or_edit_variable',
          {
            variable_name_or_path: 'Score',
            variable_scope: 'global',
            value: '0',
            variable_type: 'number',
          },
        ],
      ],
    },
    {
      text: 'Both steps are done.',
      plan: [
        ['Add the scene', 'done'],
        ['Count the score', 'done'],
      ],
    },
    { text: 'The arena is there, and the score is counted.' },
  ],
  explore: [
    {
      agent: { name: 'run_explorer_agent', short_title: 'Looking at the game', request: 'read the project' },
    },
    { text: 'I know the game now.' },
  ],
  delegate: [
    { agent: { name: 'run_edit_agent', short_title: 'Building the boss', request: 'add a boss scene' } },
    { text: 'The boss is there.' },
  ],
  'read the project': [{ calls: [['read_game_project_json', {}]] }, { text: 'I have read the project.' }],
  script: [
    {
      calls: [
        [
          'run_script',
          {
            title: 'Add two scenes',
            js_code: 'for (const scene_name of ["A", "B"]) await create_scene({ scene_name });',
          },
        ],
      ],
    },
    { text: 'The script has added two scenes.' },
  ],
  rules: [
    {
      calls: [
        ['create_scene', { scene_name: 'Rules' }],
        [
          'generate_events',
          {
            scope: { type: 'scene', scene_name: 'Rules' },
            extension_names_list: '',
            event_batches: [{ events_description: 'Play "jump.ogg" when the player jumps' }],
          },
        ],
      ],
    },
    { text: 'The rules are written.' },
  ],
  boss: bossScene,
  scene: bossScene,
  'new game': [
    { calls: [['initialize_project', { project_name: 'My new game', template_slug: 'empty' }]] },
    { text: 'Your game is ready.' },
  ],
  wrong: [
    {
      calls: [
        ['no_such_tool', {}],
        ['create_scene', { scene: 3 }],
      ],
    },
    { text: 'That did not work.' },
  ],
  markdown: [
    {
      text: [
        '# A title',
        'A [link](https://example.org), a picture ![tracker](https://example.org/pixel.png), and code:',
        'Use [an action](action:Delete), [a behavior](behavior_type:PlatformBehavior::PlatformerObjectBehavior), [dice](condition:Dice::Chance) or [nothing](action:Nothing).',
        '```js\nconst speed = 3; // [Dice](extension:Dice)\n```',
        '| Key | Does |\n| --- | --- |\n| Left | moves |',
      ].join('\n\n'),
    },
  ],
};

/** "fail model-timeout" fails with that code. */
const failure = /\bfail ([a-z-]+)/;

export function getTurn(userMessage: string, index: number): Turn {
  const text = userMessage.toLowerCase();
  const code = failure.exec(text)?.[1];
  if (code) return { error: code };
  const word = Object.keys(scripts).find((each) => text.includes(each));
  return (word && scripts[word]![index]) || { text: `You said: ${userMessage}` };
}

/** How many times the editor has to ask until an answer is there. */
export const getTurnLength = (userMessage: string): number => (/\bslow\b/i.test(userMessage) ? 6 : 1);

export const toContent = ({ text, reasoning }: Turn, calls: AiFunctionCall[]): AiAssistantContent[] => [
  ...(reasoning ? [{ type: 'reasoning', summary: { text: reasoning } } as const] : []),
  ...(text ? [{ type: 'output_text', text } as const] : []),
  ...calls,
];
