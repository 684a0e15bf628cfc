/*
 * Asks for a new size in a modal dialog. What is entered stays in local state, which starts from
 * the size of the document on mounting; submitting passes a resized document to the parent and
 * then closes. The parent mounts it anew for each opening, so cancelled input is forgotten.
 */
import { type FormEvent, useEffect, useRef, useState } from 'react';
import { WholeNumberInput } from '../shared/WholeNumberInput';
import { largestSide, type PixelDocument, resizeDocument } from './PixelDocument';

export function ResizeDialog({
  document,
  onResize,
  onClose,
}: {
  document: PixelDocument;
  onResize: (document: PixelDocument) => void;
  onClose: () => void;
}) {
  const dialog = useRef<HTMLDialogElement>(null);
  const [size, setSize] = useState({ width: document.width, height: document.height });
  const [isStretched, setIsStretched] = useState(false);
  // The element has to be mounted before `showModal` can be called, hence an effect.
  useEffect(() => dialog.current!.showModal(), []);

  const resize = (event: FormEvent): void => {
    // Otherwise the browser would submit the form itself and load the page again.
    event.preventDefault();
    const { width, height } = size;
    // With the size unchanged no edit is made, even if stretching is ticked.
    if (width !== document.width || height !== document.height)
      onResize(resizeDocument(document, width, height, isStretched ? 'stretched' : 'centred'));
    onClose();
  };
  // The setter replaces the whole object, so the other side is copied along.
  const sideField = (side: 'width' | 'height', label: string) => (
    <label className="row">
      {label}
      <WholeNumberInput
        min={1}
        max={largestSide}
        value={size[side]}
        onChange={(length) => setSize({ ...size, [side]: length })}
      />
    </label>
  );

  // Escape closes a modal dialog without any of the buttons; `onClose` here lets the parent know.
  return (
    <dialog ref={dialog} onClose={onClose} aria-label="Size of the drawing">
      <form onSubmit={resize}>
        <h2>Size of the drawing</h2>
        {sideField('width', 'Width')}
        {sideField('height', 'Height')}
        <label>
          <input
            type="checkbox"
            checked={isStretched}
            onChange={({ target }) => setIsStretched(target.checked)}
          />
          Stretch what is drawn
        </label>
        <div className="actions">
          <button type="button" onClick={onClose}>
            Cancel
          </button>
          <button type="submit" className="primary">
            OK
          </button>
        </div>
      </form>
    </dialog>
  );
}
