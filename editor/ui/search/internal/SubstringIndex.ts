/** Finds texts that contain every word of a query, anywhere in their words. A few thousand take less than a frame. */
export class SubstringIndex {
  readonly #texts = new Map<string, string>();

  add(id: string, text: string): void {
    this.#texts.set(id, text.toLowerCase());
  }

  search(query: string): string[] {
    const words = query.toLowerCase().split(/\s+/);
    return [...this.#texts]
      .filter(([, text]) => words.every((word) => text.includes(word)))
      .map(([id]) => id);
  }
}
