/** The search for sprites, and what they are used for. */
import type { AssetPreview } from '../../creatorPanel/games/Games';
import { get, type Page } from './Page';

interface Listener {
  onSearch(query: string): void;
  onPick(index: number, target: string): void;
}

export interface Library {
  toggle(): void;
  showResults(results: AssetPreview[]): void;
  /** The names that a sprite can be used for. Without any, it is only mentioned in the message. */
  setTargets(names: string[]): void;
}

export function makePicture({ src, name, role }: AssetPreview): HTMLImageElement {
  const picture = document.createElement('img');
  const title = role ? `${role} · ${name}` : name;
  return Object.assign(picture, { src, title, alt: role ?? name, width: 38, height: 38 });
}

export function connectLibrary(page: Page, { onSearch, onPick }: Listener): Library {
  const [query, target] = [get<HTMLInputElement>('query'), get<HTMLSelectElement>('target')];
  const idea = get<HTMLTextAreaElement>('idea');

  const use = (name: string, index: number): void => {
    if (target.value) onPick(index, target.value);
    else {
      idea.value += ` ${name}`;
      page.show('chat');
      idea.focus();
    }
  };
  get('search').addEventListener('submit', (event) => {
    event.preventDefault();
    onSearch(query.value.trim());
  });

  return {
    toggle() {
      const isOpen = page.section === 'library';
      page.show(isOpen ? 'chat' : 'library');
      (isOpen ? idea : query).focus();
    },
    showResults(results) {
      page.show('library');
      const buttons = results.map((asset, index) => {
        const button = document.createElement('button');
        button.type = 'button';
        button.append(makePicture(asset));
        button.addEventListener('click', () => use(asset.name, index));
        return button;
      });
      const none = 'No matches. Try an English keyword or a single emoji.';
      get('results').replaceChildren(...(buttons.length > 0 ? buttons : [none]));
    },
    setTargets(names) {
      const chosen = target.value;
      target.replaceChildren(...[...new Set(names)].map((name) => new Option(name, name)));
      if (names.includes(chosen)) target.value = chosen;
      get('targetField').hidden = names.length === 0;
    },
  };
}
