import { EditorToolbarSlotContext } from '@editor/workbench/EditorToolbar';
import { styled } from '@mui/material/styles';
import { createContext, type ReactNode, useContext, useMemo, useState } from 'react';

interface PaneToolbar {
  slot: HTMLElement | null;
  setSlot(slot: HTMLElement | null): void;
}

const PaneToolbarContext = createContext<PaneToolbar>({ slot: null, setSlot() {} });

/** Goes around a pane's toolbar and its editors. Has its own state, so that the editors don't render for it. */
export function PaneToolbarProvider({ children }: { children: ReactNode }) {
  const [slot, setSlot] = useState<HTMLElement | null>(null);
  const value = useMemo(() => ({ slot, setSlot }), [slot]);
  return <PaneToolbarContext value={value}>{children}</PaneToolbarContext>;
}

/** Keeps its room while the editor has no tools. */
const Slot = styled('div')({ display: 'contents', '&:empty': { display: 'flex', flex: 1 } });

/** The place for the tools of the editor that is shown. */
export const EditorToolbarSlot = () => <Slot ref={useContext(PaneToolbarContext).setSlot} />;

/** Lets an editor use that place while it is shown. */
export function EditorToolbarAccess({ isShown, children }: { isShown: boolean; children: ReactNode }) {
  const { slot } = useContext(PaneToolbarContext);
  return <EditorToolbarSlotContext value={isShown ? slot : null}>{children}</EditorToolbarSlotContext>;
}
