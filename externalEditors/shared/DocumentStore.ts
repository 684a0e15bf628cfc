import { useSyncExternalStore } from 'react';

/**
 * Holds an editor's document and its undo history. Documents are immutable: an edit returns a new one, which shares the
 * unchanged parts.
 */
export class DocumentStore<Document> {
  private past: Document[] = [];
  private future: Document[] = [];
  private lastEdit: string | undefined;
  private opened: Document;
  private readonly listeners = new Set<() => void>();

  constructor(
    private document: Document,
    /** How many steps can be undone, for documents that take much memory. */
    private readonly getHistoryLength: (document: Document) => number = () => 100,
  ) {
    this.opened = document;
  }

  readonly get = (): Document => this.document;

  readonly subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  };

  /** Consecutive edits with the same name, as while typing, are undone in one step. */
  edit(document: Document, name?: string): void {
    if (document === this.document) return;
    const isContinued = name !== undefined && name === this.lastEdit;
    if (!isContinued) this.past = [...this.past, this.document].slice(-this.getHistoryLength(document));
    this.future = [];
    this.show(document, name);
  }

  /** Loads another document, and clears the history. */
  open(document: Document): void {
    this.past = [];
    this.future = [];
    this.opened = document;
    this.show(document);
  }

  /** Whether the document differs from the one that was opened. */
  readonly hasChanges = (): boolean => this.document !== this.opened;

  undo(): void {
    const former = this.past.pop();
    if (former === undefined) return;
    this.future.push(this.document);
    this.show(former);
  }

  redo(): void {
    const next = this.future.pop();
    if (next === undefined) return;
    this.past.push(this.document);
    this.show(next);
  }

  canUndo(): boolean {
    return this.past.length > 0;
  }
  canRedo(): boolean {
    return this.future.length > 0;
  }

  private show(document: Document, editName?: string): void {
    this.document = document;
    this.lastEdit = editName;
    for (const listener of this.listeners) listener();
  }
}

export const useDocument = <Document>(store: DocumentStore<Document>): Document =>
  useSyncExternalStore(store.subscribe, store.get);
