import { Redo2, Undo2 } from 'lucide-react';
import { useEffect } from 'react';
import { type DocumentStore, useDocument } from './DocumentStore';
import { IconButton } from './IconButton';

/** The undo and redo buttons, with the usual shortcuts. Text fields keep their own. */
export function UndoButtons<Document>({ store }: { store: DocumentStore<Document> }) {
  useDocument(store);
  useEffect(() => {
    const onKeyDown = (event: KeyboardEvent): void => {
      const key = event.key.toLowerCase();
      if (!(event.ctrlKey || event.metaKey) || (key !== 'z' && key !== 'y') || isTextField(event.target))
        return;
      event.preventDefault();
      if (key === 'y' || event.shiftKey) store.redo();
      else store.undo();
    };
    addEventListener('keydown', onKeyDown);
    return () => removeEventListener('keydown', onKeyDown);
  }, [store]);

  return (
    <>
      <IconButton icon={Undo2} label="Undo" disabled={!store.canUndo()} onClick={() => store.undo()} />
      <IconButton icon={Redo2} label="Redo" disabled={!store.canRedo()} onClick={() => store.redo()} />
    </>
  );
}

export const isTextField = (target: EventTarget | null): boolean =>
  target instanceof HTMLElement && target.matches('textarea, input:not([type="range"], [type="checkbox"])');
