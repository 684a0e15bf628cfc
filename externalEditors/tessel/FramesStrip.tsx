/*
 * Shows a thumbnail button for each frame below the buttons that add, copy, move and delete. It
 * keeps no state of its own: the document and the selected index come from the parent, and each
 * change goes back to it as a new document together with the index to select there.
 */
import { ArrowLeft, ArrowRight, Copy, Plus, Trash2 } from 'lucide-react';
import { IconButton } from '../shared/IconButton';
import { FrameCanvas } from './FrameCanvas';
import { duplicateFrame, insertFrame, moveFrame, type PixelDocument, removeFrame } from './PixelDocument';

export function FramesStrip({
  document,
  selected,
  onSelect,
  onChange,
}: {
  document: PixelDocument;
  selected: number;
  onSelect: (frame: number) => void;
  /**
   * `selected` is an index into the changed document, not the current one: deleting frame 2
   * selects 1, and deleting frame 0 keeps 0, where the next frame has moved up.
   */
  onChange: (document: PixelDocument, selected: number) => void;
}) {
  const { frames } = document;
  // `to` is the position once the frame has been taken out, so it is also where the frame ends up
  // and what stays selected. The arrows are disabled at both ends, which keeps it within the list.
  const move = (to: number) => onChange(moveFrame(document, selected, to), to);
  return (
    <section className="frames" aria-label="Frames">
      <div className="buttons">
        <IconButton
          icon={Plus}
          label="Add a frame"
          onClick={() => onChange(insertFrame(document, selected + 1), selected + 1)}
        />
        <IconButton
          icon={Copy}
          label="Duplicate the frame"
          onClick={() => onChange(duplicateFrame(document, selected), selected + 1)}
        />
        <IconButton
          icon={ArrowLeft}
          label="Move the frame to the left"
          disabled={selected === 0}
          onClick={() => move(selected - 1)}
        />
        <IconButton
          icon={ArrowRight}
          label="Move the frame to the right"
          disabled={selected === frames.length - 1}
          onClick={() => move(selected + 1)}
        />
        <IconButton
          icon={Trash2}
          label="Delete the frame"
          disabled={frames.length === 1}
          onClick={() => onChange(removeFrame(document, selected), Math.max(0, selected - 1))}
        />
      </div>
      <ol>
        {frames.map((_, frame) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: a frame has no id besides its index.
          <li key={frame}>
            <button type="button" aria-pressed={frame === selected} onClick={() => onSelect(frame)}>
              <FrameCanvas document={document} frame={frame} />
              {frame + 1}
            </button>
          </li>
        ))}
      </ol>
    </section>
  );
}
