const hasInOrder = (text: string, letters: string): boolean => {
  let found = 0;
  for (const letter of text) if (letter === letters[found]) found++;
  return found === letters.length;
};

interface FilterState<Item> {
  inputValue: string;
  getOptionLabel: (item: Item) => string;
}

/** First what contains the text, then what has its letters in that order: "opsc" also finds "Open scene...". */
export function filterCommandPaletteOptions<Item>(
  items: Item[],
  { inputValue, getOptionLabel }: FilterState<Item>,
): Item[] {
  const key = inputValue.toLowerCase();
  if (!key) return items;
  const containing: Item[] = [];
  const similar: Item[] = [];
  for (const item of items) {
    const label = getOptionLabel(item).toLowerCase();
    if (label.includes(key)) containing.push(item);
    else if (!label || hasInOrder(label, key)) similar.push(item);
  }
  return [...containing, ...similar];
}
