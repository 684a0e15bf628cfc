import { useSyncExternalStore } from 'react';

/**
 * Holds the document that an editor shows, and what it was before. Documents are never changed: an edit gives a
 * new one, which shares with the former whatever is the same.
 */
export class DocumentStore<Document> {
  private past: Document[] = [];
  private future: Document[] = [];
  private lastEdit: string | undefined;
  private readonly listeners = new Set<() => void>();

  constructor(
    private document: Document,
    /** How many steps can be undone, for documents that take much memory. */
    private readonly getHistoryLength: (document: Document) => number = () => 100,
  ) {}

  readonly get = (): Document => this.document;

  readonly subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  };

  /** Edits of the same name that follow each other, as while typing, are undone in one step. */
  edit(document: Document, name?: string): void {
    if (document === this.document) return;
    const isContinued = name !== undefined && name === this.lastEdit;
    if (!isContinued) this.past = [...this.past, this.document].slice(-this.getHistoryLength(document));
    this.future = [];
    this.show(document, name);
  }

  /** Begins with another document: nothing leads back to the former one. */
  open(document: Document): void {
    this.past = [];
    this.future = [];
    this.show(document);
  }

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
