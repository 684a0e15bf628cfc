import { useEffect, useRef, useState } from 'react';
import { Chip, type ChipHandle } from './Chip';

interface TagChipsProps {
  tags?: string[];
  tagsWithLabel?: Array<{ value: string; label: string }>;
  onRemove: (value: string) => void;
}

/** Chosen tags, each with a cross that removes it. */
export function TagChips({ tags, tagsWithLabel, onRemove }: TagChipsProps) {
  const entries = tagsWithLabel ?? tags?.map((tag) => ({ value: tag, label: tag })) ?? [];
  const chips = useRef<Array<ChipHandle | null>>([]);
  const [focusedValue, setFocusedValue] = useState<string | null>(null);
  /** The index of a chip removed by keyboard: the focus stays at that position. */
  const removedIndex = useRef<number | null>(null);

  useEffect(() => {
    if (removedIndex.current === null) return;
    chips.current[Math.min(removedIndex.current, entries.length - 1)]?.focus();
    removedIndex.current = null;
  }, [entries.length]);

  if (entries.length === 0) return null;
  return (
    <div style={{ display: 'flex', flexWrap: 'wrap', overflowX: 'auto', marginTop: 4 }}>
      {entries.map(({ value, label }, index) => (
        <Chip
          key={value}
          ref={(chip) => {
            chips.current[index] = chip;
          }}
          size="small"
          label={label}
          style={{
            marginRight: 4,
            marginBottom: 4,
            filter: focusedValue === value ? 'brightness(1.2)' : undefined,
          }}
          onFocus={() => setFocusedValue(value)}
          onBlur={() => setFocusedValue(null)}
          onDelete={(event: { type: string }) => {
            if (event.type.startsWith('key')) removedIndex.current = index;
            onRemove(value);
          }}
        />
      ))}
    </div>
  );
}
