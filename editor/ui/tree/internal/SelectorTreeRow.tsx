/*
 * Draws one row of a selector's tree from an already flattened SelectorRow, which brings the item
 * with its depth, height and collapsed state. It keeps no state: the selection and the keyboard
 * cursor come in as props, and clicks go out through onClick and onToggle. The content is either
 * one centred button or a chevron, an image and the texts, and is wrapped in an absolutely placed
 * tree item.
 */
import { t } from '@foundation/i18n';
import { dataObjectToProps } from '@foundation/text/dataObjectToProps';
import { ChevronDown, ChevronRight } from 'lucide-react';
import { RaisedButton } from '../../buttons/RaisedButton';
import { ListIcon } from '../../lists/ListIcon';
import { HighlightedText } from '../../text/HighlightedText';
import type { SelectorRow } from './flattenSelectorTree';

interface SelectorTreeRowProps<Choice> {
  row: SelectorRow<Choice>;
  /**
   * Where the row is drawn. It is passed apart from row.top, the offset in the whole list, which
   * only decides about the divider here.
   */
  top: number;
  /** Absent on the copy of a row that sticks to the top. */
  elementId?: string;
  /**
   * Pixels added for each level: with 16, a row at depth 2 gets a left padding of 4 + 2 * 16 = 36.
   */
  indentation: number;
  /**
   * Width of a thumbnail. An icon component is drawn 2 narrower, which its margins make up for,
   * and at most 18 high: 24 gives 22 by 18.
   */
  iconSize: number;
  isSelected: boolean;
  /** The keyboard is on it. */
  isCurrent: boolean;
  onClick: () => void;
  onToggle: () => void;
}

export function SelectorTreeRow<Choice>(props: SelectorTreeRowProps<Choice>) {
  const { row, top, elementId, iconSize } = props;
  const { item, depth, collapsed } = row;
  // A thumbnail given as a function is called at each render of the row, so it should be cheap.
  const thumbnail = typeof item.thumbnail === 'function' ? item.thumbnail() : item.thumbnail;
  const Chevron = collapsed ? ChevronRight : ChevronDown;

  const content = item.displayAsPrimaryButton ? (
    <div className="rowContent" style={{ justifyContent: 'center' }}>
      <RaisedButton primary label={item.name} tabIndex={-1} />
    </div>
  ) : (
    <div className="rowContent" style={{ paddingLeft: 4 + depth * props.indentation, gap: 6 }}>
      {item.children && (
        <button
          type="button"
          className="toggle"
          tabIndex={-1}
          aria-label={collapsed ? t('Open') : t('Close')}
          disabled={row.disableCollapse}
          onClick={(event) => {
            // Otherwise the click would bubble up to the row and call onClick as well as onToggle.
            event.stopPropagation();
            props.onToggle();
          }}
        >
          <Chevron size={15} />
        </button>
      )}
      {!item.children && depth > 0 && <span className="leafSpace" />}
      {thumbnail ? (
        <ListIcon iconSize={iconSize} src={thumbnail} />
      ) : (
        item.icon && (
          <item.icon
            className="folderIcon"
            width={iconSize - 2}
            height={Math.min(18, iconSize)}
            strokeWidth={1.75}
          />
        )
      )}
      <span className="itemTexts" translate="no" title={item.name}>
        <span className={item.isRoot ? 'itemName rootFolder' : 'itemName'}>
          <HighlightedText text={item.name} matchesCoordinates={item.nameMatches ?? []} />
        </span>
        {item.description && (
          <span className="itemName itemDescription">
            <HighlightedText text={item.description} matchesCoordinates={item.descriptionMatches ?? []} />
          </span>
        )}
      </span>
    </div>
  );

  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents: the tree handles the keyboard for all its rows
    <div
      id={elementId}
      role="treeitem"
      // Leaves out the label of the chevron.
      aria-label={item.children && item.name}
      aria-level={depth + 1}
      aria-selected={props.isSelected}
      aria-expanded={item.children && !collapsed}
      tabIndex={-1}
      className={item.isRoot && row.top > 0 && elementId ? 'row withDivider' : 'row'}
      style={{ top, height: row.height }}
      {...(elementId && dataObjectToProps(item.dataset))}
      onClick={props.onClick}
    >
      <div
        className={`rowContainer${props.isSelected ? ' selected' : ''}${props.isCurrent ? ' cursor' : ''}`}
      >
        {content}
      </div>
    </div>
  );
}
