/** What the composer suggests after "@" and "/". */
import { get } from './Page';

const starters = [
  'Create a 2D game about',
  'Create a 3D driving game at sunset',
  'Find sprites for',
  'Set up an economy with',
  'Explain how to launch a token',
  'Change lighting to',
];
const mostOptions = 6;

/** The word that is being typed, if it asks for suggestions. */
const trigger = /(?<=^|\s)([@/])(\S*)$/;

export function findOptions(text: string, names: string[]): string[] {
  const [, sign, word = ''] = trigger.exec(text) ?? [];
  if (!sign) return [];
  return [...new Set(sign === '@' ? names : starters)]
    .filter((option) => option.toLowerCase().includes(word.toLowerCase()))
    .slice(0, mostOptions);
}

export const insertOption = (text: string, option: string): string =>
  text.replace(trigger, () => `${option} `);

export function connectCommandMenu(getNames: () => string[]): { hide(): void } {
  const [idea, menu] = [get<HTMLTextAreaElement>('idea'), get('commands')];
  const hide = (): void => {
    menu.hidden = true;
  };
  const update = (): void => {
    const options = findOptions(idea.value, getNames());
    menu.hidden = options.length === 0;
    menu.replaceChildren(
      ...options.map((option) => {
        const button = document.createElement('button');
        button.type = 'button';
        button.textContent = option;
        button.addEventListener('click', () => {
          idea.value = insertOption(idea.value, option);
          hide();
          idea.focus();
        });
        return button;
      }),
    );
  };
  idea.addEventListener('input', update);

  // The arrow keys go from the text to the suggestions, and back.
  const moveFocus = (event: KeyboardEvent): void => {
    if (menu.hidden || !['ArrowUp', 'ArrowDown'].includes(event.key)) return;
    event.preventDefault();
    const stops = [idea, ...menu.querySelectorAll('button')];
    const current = stops.indexOf(document.activeElement as HTMLElement & HTMLTextAreaElement);
    stops.at((current + (event.key === 'ArrowDown' ? 1 : -1)) % stops.length)?.focus();
  };
  idea.addEventListener('keydown', moveFocus);
  menu.addEventListener('keydown', moveFocus);
  return { hide };
}
