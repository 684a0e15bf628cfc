import type { BaseEvent } from '@core/library';
import { createContext } from 'react';
import type { InstructionContext, InstructionsListContext } from '../model/eventContexts';

export type PressedItem = { preview: HTMLElement } & ({ event: BaseEvent } | InstructionContext);

/** Rows only report what the pointer went down on. The tree starts the drag, if one follows. */
export const PressItemContext = createContext<(item: PressedItem) => void>(() => {});

/** The list that each rendered list element shows, to find the one under the pointer. */
export const listsByElement = new WeakMap<Element, InstructionsListContext>();
