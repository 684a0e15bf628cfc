/*
 * Shows two searchable trees whose rows can be renamed and dragged, within a tree or from one to
 * the other. `TwoTrees` owns both lists and the one selection they share, and `ExampleTree` only
 * reports what the user did. Each change runs over both lists and builds new items instead of
 * mutating, with items recognized by identity. `Trees` adds the drag and drop provider that
 * `TwoTrees` needs around it; whoever renders `TwoTrees` directly has to bring one.
 */
import { msg } from '@foundation/i18n';
import { useMemo, useRef, useState } from 'react';
import { DragAndDropProvider } from '../../dragAndDrop/DragAndDropProvider';
import { DragHandle } from '../../dragAndDrop/DragHandle';
import { DropIndicator } from '../../dragAndDrop/DropIndicator';
import { TextField } from '../../fields/TextField';
import { AddIcon } from '../../icons/icons';
import { Surface } from '../../layout/Surface';
import { TreeView, type TreeViewHandle } from '../../tree/TreeView';
import type { TreeDropPosition } from '../../tree/TreeViewItem';
import { drawing } from '../drawing';
import { Example } from '../Example';

interface Item {
  /**
   * Starts out equal to the name, but a rename leaves it alone, so it keeps identifying the row.
   */
  id: string;
  name: string;
  isRoot?: boolean;
  isPlaceholder?: boolean;
  /**
   * Null for a leaf. An empty array is a folder with nothing in it, such as "Scenery".
   */
  children: Item[] | null;
}

const leaf = (id: string): Item => ({ id, name: id, children: null });
const folder = (id: string, children: Item[]): Item => ({ id, name: id, children });

const makeObjects = (): Item[] => [
  {
    ...folder('Objects', [
      leaf('Player'),
      folder('Enemies', [leaf('Bat'), leaf('Slime'), folder('Bosses', [leaf('Dragon')])]),
      folder('Scenery', []),
      leaf('A very long name of an object that does not fit into its row'),
    ]),
    isRoot: true,
  },
  {
    ...folder('Global objects', [{ ...leaf('Drag an object here to share it.'), isPlaceholder: true }]),
    isRoot: true,
  },
];

/** `?rows=10000` gives the first list that many. */
const rowCount = Number(new URLSearchParams(window.location.search).get('rows') ?? 300);
/**
 * A folder and its 19 objects make 20 rows, so 300 rows give 15 folders. The count is rounded up
 * to whole folders: 301 gives 16, or 320 rows. Numbering runs on across folders, so "Folder 2"
 * starts at 1 * 19 + 0 + 1, "Object 20".
 */
const makeManyRows = () =>
  Array.from({ length: Math.ceil(rowCount / 20) }, (_, group) =>
    folder(
      `Folder ${group + 1}`,
      Array.from({ length: 19 }, (_, index) => leaf(`Object ${group * 19 + index + 1}`)),
    ),
  );

/**
 * Removes the moved items wherever they are and inserts them next to or inside the target, in one
 * pass. It also works on a list that holds only the moved items or only the target, which is how a
 * drag between the trees works. The moved items go in as the same objects, so the selection still
 * refers to them.
 */
function move(items: Item[], moved: Item[], target: Item, position: TreeDropPosition): Item[] {
  const kept = (list: Item[]): Item[] =>
    list.flatMap((item) => {
      if (moved.includes(item)) return [];
      // Null stays null, so a leaf doesn't turn into an empty folder.
      const children = item.children && kept(item.children);
      if (item !== target) return [{ ...item, children }];
      // Dropping inside appends after the existing children. A leaf has none, so it becomes a
      // folder here.
      const shown = { ...item, children: position === 'inside' ? [...(children ?? []), ...moved] : children };
      // `flatMap` lets one item become several: with Slime moved before Bat, Slime yields nothing
      // and Bat yields Slime and Bat.
      return position === 'before' ? [...moved, shown] : position === 'after' ? [shown, ...moved] : [shown];
    });
  return kept(items);
}

/**
 * Copies the items on the way down and changes the name of the one that is the same object as
 * `renamed`. A list without it keeps its content.
 */
const rename = (items: Item[], renamed: Item, name: string): Item[] =>
  items.map((item) =>
    item === renamed
      ? { ...item, name }
      : { ...item, children: item.children && rename(item.children, renamed, name) },
  );

/**
 * These getters are defined outside the component, so that the tree gets the same functions on
 * every render.
 */
const getItemId = ({ id }: Item) => id;
const getItemName = ({ name }: Item) => name;
const getItemChildren = ({ children }: Item) => children;
/**
 * An empty array is truthy, so an empty folder still gets the folder thumbnail.
 */
const getItemThumbnail = ({ children }: Item) => (children ? 'FOLDER' : drawing);
const getItemDataset = ({ name }: Item) => ({ objectName: name });
const getItemRightButton = ({ isRoot }: Item) =>
  isRoot
    ? { icon: <AddIcon fontSize="small" />, label: msg('Add an object'), click: () => {}, primary: true }
    : null;

interface ExampleTreeProps {
  name: string;
  items: Item[];
  onRename: (item: Item, name: string) => void;
  selectedItems: Item[];
  onSelect: (items: Item[]) => void;
  onMove: (target: Item, position: TreeDropPosition) => void;
  openIds: string[];
}

function ExampleTree({ name, items, onRename, selectedItems, onSelect, onMove, openIds }: ExampleTreeProps) {
  const [searchText, setSearchText] = useState('');
  const tree = useRef<TreeViewHandle<Item>>(null);
  // Items don't know their parent, so this maps each child to its own. The keys are objects, and a
  // change replaces them, so the map must be rebuilt with `items`.
  const parents = useMemo(() => {
    const found = new Map<Item, Item>();
    const visit = (item: Item) =>
      item.children?.forEach((child) => {
        found.set(child, item);
        visit(child);
      });
    items.forEach(visit);
    return found;
  }, [items]);

  // A selected row is refused as a drop target, because `move` would take it out before it could
  // place anything beside it.
  return (
    <Surface background="medium" style={{ width: 300, padding: '8px 0' }}>
      <div style={{ padding: '0 8px 8px' }}>
        <TextField
          fullWidth
          hintText="Search"
          value={searchText}
          onChange={(_event, text) => setSearchText(text)}
        />
      </div>
      <TreeView
        ref={tree}
        aria-label={name}
        height={400}
        items={items}
        searchText={searchText}
        getItemId={getItemId}
        getItemName={getItemName}
        getItemChildren={getItemChildren}
        getItemThumbnail={getItemThumbnail}
        getItemDataset={getItemDataset}
        getItemRightButton={getItemRightButton}
        multiSelect
        selectedItems={selectedItems}
        onSelectItems={onSelect}
        onRenameItem={onRename}
        onEditItem={() => {}}
        buildMenuTemplate={(item) => [{ label: 'Rename', click: () => tree.current?.renameItem(item) }]}
        dragAndDropType="gallery-objects"
        canMoveSelectionToItem={(target) => !selectedItems.includes(target)}
        onMoveSelectionToItem={onMove}
        initiallyOpenedNodeIds={openIds}
        arrowKeyNavigationProps={{
          onGetItemInside: (item) => item.children?.[0] ?? null,
          // Roots are not in the map, so going outwards from Dragon leads to Bosses, Enemies,
          // Objects and then null.
          onGetItemOutside: (item) => parents.get(item) ?? null,
        }}
        enableStickyAncestors
        forceDefaultDraggingPreview
      />
    </Surface>
  );
}

/** Two lists between which rows can be dragged. */
export const Trees = () => (
  <DragAndDropProvider>
    <TwoTrees />
  </DragAndDropProvider>
);

export function TwoTrees() {
  // Built by a function, so that the rows are made only for the first render. The keys serve as
  // labels of the trees too.
  const [lists, setLists] = useState(() => ({ Objects: makeObjects(), 'Many objects': makeManyRows() }));
  // Shared by both trees: this is how a drop on one tree knows which rows were picked in the
  // other.
  const [selectedItems, setSelectedItems] = useState<Item[]>([]);
  // Both lists have to change together. If only the target's list did, rows dragged from the other
  // would exist twice.
  const change = (changeItems: (items: Item[]) => Item[]) =>
    setLists({ Objects: changeItems(lists.Objects), 'Many objects': changeItems(lists['Many objects']) });
  // Makes the rows again only for their ids, which come out the same each time. "Bosses" and
  // "Scenery" are not listed.
  const openIds = useMemo(
    () => ['Objects', 'Enemies', 'Global objects', ...makeManyRows().map(getItemId)],
    [],
  );

  return (
    <>
      <Example title="TreeView">
        {Object.entries(lists).map(([name, items]) => (
          <ExampleTree
            key={name}
            name={name}
            items={items}
            openIds={openIds}
            onRename={(item, newName) => change((list) => rename(list, item, newName))}
            selectedItems={selectedItems}
            onSelect={setSelectedItems}
            onMove={(target, position) => change((list) => move(list, selectedItems, target, position))}
          />
        ))}
      </Example>
      <Example title="DragHandle and DropIndicator">
        <DragHandle />
        <DragHandle disabled />
        <div style={{ width: 200 }}>
          <DropIndicator canDrop />
          <div style={{ height: 12 }} />
          <DropIndicator canDrop={false} />
        </div>
      </Example>
    </>
  );
}
