/** Copy and paste for flat lists whose items are known by their names: behaviors, effects, properties. */
import type { SerializerElement } from '@core/library';
import { Clipboard } from '@foundation/Clipboard';
import { reportDamagedClipboard, reportLeftOut } from '@foundation/messageBoxes';
import { SafeExtractor } from '@foundation/SafeExtractor';
import { escapeMarkdown } from '@foundation/text/escapeMarkdown';
import { unserializeFromJSObject } from '../serialization/serialization';

export interface CopiedItem {
  name: string;
  /** Empty when the clipboard doesn't say. */
  type: string;
  content: object;
}

interface LoadableItem {
  unserializeFrom(element: SerializerElement): void;
  delete(): void;
}

export class NamedItemsClipboard {
  constructor(
    private readonly kind: string,
    /** The field of an entry that holds the serialized item. */
    private readonly contentKey: string,
    private readonly makeItem: () => LoadableItem,
  ) {}

  hasContent = (): boolean => Clipboard.has(this.kind);

  write(items: readonly CopiedItem[]): void {
    if (items.length === 0) return;
    Clipboard.set(
      this.kind,
      items.map(({ name, type, content }) => ({ name, type, [this.contentKey]: content })),
    );
  }

  /** Leaves out invalid entries and repeated names: users can change the clipboard. */
  read(): CopiedItem[] {
    const items = new Map<string, CopiedItem>();
    for (const entry of SafeExtractor.extractArray(Clipboard.get(this.kind)) ?? []) {
      const name = SafeExtractor.extractStringProperty(entry, 'name');
      const type = SafeExtractor.extractStringProperty(entry, 'type') ?? '';
      const content = SafeExtractor.extractObjectProperty(entry, this.contentKey);
      if (name && content && !items.has(name)) items.set(name, { name, type, content });
    }
    return [...items.values()];
  }

  /** For a paste: also leaves out what can't be loaded. Users are told once if the content is damaged. */
  readLoadable(): CopiedItem[] {
    const items = this.read();
    const errors: unknown[] = [];
    const loadable = items.filter(({ content }) => {
      const trial = this.makeItem();
      try {
        unserializeFromJSObject(trial, content);
        return true;
      } catch (error) {
        errors.push(error);
        return false;
      } finally {
        trial.delete();
      }
    });
    if (items.length === 0 && this.hasContent()) errors.push('There is nothing to paste.');
    if (errors.length > 0) reportDamagedClipboard(errors[0]);
    return loadable;
  }
}

/** For the {0} of a question: a Markdown list between two paragraphs. */
export const toBulletList = (names: readonly string[]): string =>
  `${names.map((name) => `\n\n - ${escapeMarkdown(name)}`).join('')}\n\n`;

interface PasteDestination {
  /** Users are told what doesn't, and it is left out. */
  fits?(item: CopiedItem): boolean;
  has(item: CopiedItem): boolean;
  insert(items: CopiedItem[]): void;
  confirmReplacement(items: CopiedItem[]): Promise<boolean>;
  /** Some may have been removed while the question was open. */
  replace(items: CopiedItem[]): void;
}

/** Inserts the new items at once, then asks about those that exist. Returns the name of the item to scroll to. */
export async function pasteNamedItems(
  copied: readonly CopiedItem[],
  destination: PasteDestination,
): Promise<string | null> {
  const items = copied.filter((item) => destination.fits?.(item) ?? true);
  reportLeftOut(copied.filter((item) => !items.includes(item)).map(({ name }) => name));
  const existing = items.filter((item) => destination.has(item));
  const added = items.filter((item) => !existing.includes(item));
  if (added.length > 0) destination.insert(added);
  if (existing.length > 0 && (await destination.confirmReplacement(existing))) destination.replace(existing);
  return added[0]?.name ?? (existing.length === 1 ? existing[0]!.name : null);
}
