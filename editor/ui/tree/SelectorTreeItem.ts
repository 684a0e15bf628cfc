import type { LucideIcon } from 'lucide-react';

type MatchRanges = ReadonlyArray<readonly [start: number, end: number]>;

/** An item of a `SelectorTreeView`. `Choice` is what choosing its row means to the caller. */
export interface SelectorTreeItem<Choice> {
  /** Unique in the tree. */
  id: string;
  name: string;
  /** A second line, which makes the row taller. */
  description?: string;
  /** Characters to highlight, both ends included. */
  nameMatches?: MatchRanges;
  descriptionMatches?: MatchRanges;
  /** Drawn when there is no thumbnail. */
  icon?: LucideIcon;
  /** The URL of a picture. A function is only called for rows that are on screen. */
  thumbnail?: string | (() => string);
  htmlId?: string;
  dataset?: Record<string, string>;
  /** Present, even if empty, on items that open and close. */
  children?: SelectorTreeItem<Choice>[];
  /** Without it, activating the row opens or closes it. */
  choice?: Choice;
  /** Enter in the search bar only chooses it when the user moved there. */
  isSecondaryChoice?: boolean;
  /** The heading of a section. */
  isRoot?: boolean;
  /** Stays visible whatever the search text: the caller has filtered it already. */
  ignoresSearch?: boolean;
  /** When its own name matches, all its children are shown. */
  openIfSearchMatches?: boolean;
  displayAsPrimaryButton?: boolean;
}
