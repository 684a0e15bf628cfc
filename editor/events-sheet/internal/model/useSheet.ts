/*
 * Gives components the sheet of the nearest `SheetContext` provider, and lets them render from
 * just the part of its store that they select.
 */
import { useRequiredContext } from '@foundation/hooks/useRequiredContext';
import { useStoreValue } from '@foundation/Store';
import { createContext } from 'react';
import type { Sheet } from './Sheet';
import type { SheetState } from './SheetState';

export const SheetContext = createContext<Sheet | null>(null);

export const useSheet = (): Sheet => useRequiredContext(SheetContext);

export const useSheetState = <Value>(select: (state: SheetState) => Value): Value =>
  useStoreValue(useSheet().store, select);
