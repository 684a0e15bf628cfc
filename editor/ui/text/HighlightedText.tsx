/*
 * Splits a text at the given ranges and puts the theme's highlighted style on the parts within
 * them.
 */
import { useContext } from 'react';
import { UiThemeContext } from '../themes/UiThemeContext';

interface HighlightedTextProps {
  text: string;
  /** From the first to the last character, both included; in order, and without overlaps. */
  matchesCoordinates: ReadonlyArray<readonly [start: number, end: number]>;
}

export function HighlightedText({ text, matchesCoordinates }: HighlightedTextProps) {
  const { highlighted } = useContext(UiThemeContext).text;
  // For 'abcdef' with [1, 2] and [4, 4], this gives 'a', marked 'bc', 'd', marked 'e', 'f'.
  // Without matches, the first slice has no end and is the whole text.
  return (
    <>
      {text.slice(0, matchesCoordinates[0]?.[0])}
      {matchesCoordinates.map(([start, end], index) => (
        <span key={start}>
          <span style={highlighted}>{text.slice(start, end + 1)}</span>
          {text.slice(end + 1, matchesCoordinates[index + 1]?.[0])}
        </span>
      ))}
    </>
  );
}
