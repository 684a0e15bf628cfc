/*
 * Lists the layers, each with a visibility switch and a name field, below buttons that act on the
 * selected one. The document holds them from the lowest to the topmost, so the rows are built in
 * that order and reversed for display alone; an index passed to a handler is still the one in the
 * document. Changes go to the parent as new documents, since nothing is stored here.
 */
import { ArrowDown, ArrowUp, Eye, EyeOff, Plus, Trash2 } from 'lucide-react';
import { IconButton } from '../shared/IconButton';
import { changeLayer, insertLayer, moveLayer, type PixelDocument, removeLayer } from './PixelDocument';

/** The topmost layer comes first, as it is on the others. */
export function LayersList({
  document,
  selected,
  onSelect,
  onChange,
}: {
  document: PixelDocument;
  selected: number;
  /**
   * Called when a name field gets the focus.
   */
  onSelect: (layer: number) => void;
  /**
   * Without `selected` the selection stays, as when a layer is hidden or shown. `edit` is passed
   * while a name is typed, and contains the index so that the names of two layers count as
   * different edits.
   */
  onChange: (document: PixelDocument, selected?: number, edit?: string) => void;
}) {
  const { layers } = document;
  // Up means a higher index: of three layers, layer 1 moves up to 2 and is then drawn last, over
  // the others.
  const move = (to: number) => onChange(moveLayer(document, selected, to), to);
  return (
    <section aria-label="Layers">
      <div className="row">
        <h2>Layers</h2>
        <div>
          <IconButton
            icon={Plus}
            label="Add a layer"
            onClick={() => onChange(insertLayer(document, selected + 1), selected + 1)}
          />
          <IconButton
            icon={ArrowUp}
            label="Move the layer up"
            disabled={selected === layers.length - 1}
            onClick={() => move(selected + 1)}
          />
          <IconButton
            icon={ArrowDown}
            label="Move the layer down"
            disabled={selected === 0}
            onClick={() => move(selected - 1)}
          />
          <IconButton
            icon={Trash2}
            label="Delete the layer"
            disabled={layers.length === 1}
            onClick={() => onChange(removeLayer(document, selected), Math.max(0, selected - 1))}
          />
        </div>
      </div>
      <ul className="layers">
        {layers
          .map(({ name, isVisible }, layer) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: a layer has no id besides its index.
            <li key={layer} aria-current={layer === selected}>
              <IconButton
                icon={isVisible ? Eye : EyeOff}
                label={isVisible ? 'Hide the layer' : 'Show the layer'}
                onClick={() => onChange(changeLayer(document, layer, { isVisible: !isVisible }))}
              />
              <input
                value={name}
                aria-label="Name of the layer"
                onFocus={() => onSelect(layer)}
                onChange={({ target }) =>
                  onChange(
                    changeLayer(document, layer, { name: target.value }),
                    layer,
                    `name of layer ${layer}`,
                  )
                }
              />
            </li>
          ))
          .reverse()}
      </ul>
    </section>
  );
}
