/*
 * Offers objects and object-free instructions on two tabs, and merges objects with all
 * instructions in one list while searching. The catalogue memo supplies the browsable tree and the
 * search index, and a second memo supplies the object rows. Both tree views share one selection
 * test and one choice handler, which sends a choice to onChooseObject, to onChooseInstruction or
 * to the extension store. Closing the store asks the shared state to enumerate the instructions
 * again.
 */
import { useObjectThumbnails } from '@editor/pickers/useObjectThumbnails';
import { useEditRevision } from '@editor/project/edits/useProjectEdits';
import { InAppTutorialContext } from '@editor/project/InAppTutorialContext';
import { ExtensionsSearchDialog } from '@editor/stores/extensions/ExtensionsSearchDialog';
import { useLazyValue } from '@foundation/hooks/useLazyValue';
import { msg, t } from '@foundation/i18n';
import { hasService } from '@foundation/services/serviceUrls';
import { NestedDialogs } from '@ui/dialogs/NestedDialogs';
import { Tabs } from '@ui/layout/Tabs';
import { CenteredEmptyMessage } from '@ui/status/EmptyMessage';
import { EmptyStatePlaceholder } from '@ui/status/EmptyStatePlaceholder';
import type { SelectorTreeItem } from '@ui/tree/SelectorTreeItem';
import { SelectorTreeView, type SelectorTreeViewHandle } from '@ui/tree/SelectorTreeView';
import { useContext, useMemo, useRef, useState } from 'react';
import { type EnumeratedInstruction, getSwitchableTypeIdentifier } from '../catalogue/CatalogueEntry';
import {
  enumerateAllInstructions,
  enumerateFreeInstructions,
  makeUsableCheck,
} from '../catalogue/enumerateInstructions';
import { filterInstructionsForScope } from '../catalogue/filterInstructionsForScope';
import { buildInstructionsTree } from '../catalogue/instructionsTree';
import { makeCatalogueSearch } from '../catalogue/searchCatalogue';
import type { InstructionEditorProps } from '../InstructionEditorProps';
import { getPropertyNames } from '../parameters/variableSources';
import { getInitiallyOpenedIds, getSearchResultItem, getTreeItems } from './catalogueTreeItems';
import {
  getAllParentIds,
  getNoObjectsMessage,
  getObjectTreeItems,
  type ObjectChoice,
} from './objectTreeItems';
import { SelectorSearchBar } from './SelectorSearchBar';
import type { InstructionEditorState } from './useInstructionEditorState';

/**
 * The string member stands for the row that opens the extension store. Code that handles a choice
 * must rule it out before using the "in" operator, which throws on a string.
 */
type Choice = ObjectChoice | EnumeratedInstruction | 'more-instructions';
type Item = SelectorTreeItem<Choice>;

interface InstructionOrObjectSelectorProps {
  editor: InstructionEditorProps;
  state: InstructionEditorState;
  focusOnMount: boolean;
  onChooseInstruction: (type: string) => void;
  onChooseObject: (objectName: string) => void;
}

/**
 * Limits the instruction rows of a search. Object rows aren't counted.
 */
const maxResults = 20;

/**
 * Wraps the matches in a single root group. No matches give no group at all, so lastItems
 * disappear too and the tree's empty state can take over when no object matches either.
 */
function getResultsItems(
  results: EnumeratedInstruction[],
  searchText: string,
  title: string,
  lastItems: Item[],
): Item[] {
  if (results.length === 0) return [];
  // Negative or zero when everything fits. With 27 results it is 7, so 20 rows are followed by
  // "And 7 more results."; with exactly 20 it is 0 and that row is left out.
  const remainingResultsCount = results.length - maxResults;
  const moreResults: Item = {
    id: 'more-results',
    name: t('And {remainingResultsCount} more results.', { remainingResultsCount }),
    description: t('Refine your search with more specific keywords.'),
    ignoresSearch: true,
  };
  // The last place goes either to the hint about refining the search or to lastItems, not to both:
  // when results were cut, the store row gives way to the hint.
  const children = [
    ...results.slice(0, maxResults).map((entry) => getSearchResultItem(entry, searchText)),
    ...(remainingResultsCount > 0 ? [moreResults] : lastItems),
  ];
  return [{ id: 'instructions', htmlId: 'instructions', name: title, isRoot: true, children }];
}

/** The first step of the instruction editor: an object, an instruction that needs none, or a search through both. */
export function InstructionOrObjectSelector(props: InstructionOrObjectSelectorProps) {
  const { isCondition, instruction, projectScopedContainersAccessor: accessor } = props.editor;
  const { tab, chosenObjectName, catalogueToken } = props.state;
  const scope = accessor.getScope();
  // Without this service, neither the store row nor the button in the empty state is shown.
  const hasExtensionStore = hasService('asset');
  const [isStoreOpen, setIsStoreOpen] = useState(false);
  const { currentlyRunningInAppTutorial } = useContext(InAppTutorialContext);
  const getThumbnail = useObjectThumbnails(scope.project);
  // One handle for each tree, because both stay mounted and the search bar must drive whichever is
  // visible.
  const [objectsTree, freeTree] = [
    useRef<SelectorTreeViewHandle>(null),
    useRef<SelectorTreeViewHandle>(null),
  ];
  const [typedText, setTypedText] = useState('');
  const searchText = typedText.trim();
  const isSearching = searchText !== '';

  // Browsing covers only the instructions that need no object, while the search index covers those
  // of objects as well. The body doesn't read catalogueToken: it is a dependency so that a new
  // token forces a fresh enumeration.
  const catalogue = useMemo(() => {
    // Both enumerations pass through the same scope filter, so an instruction that is filtered out
    // of the list can't turn up in the search.
    const inScope = (enumerate: typeof enumerateAllInstructions) =>
      filterInstructionsForScope(enumerate(isCondition, scope.project), scope);
    const tree = buildInstructionsTree(inScope(enumerateFreeInstructions));
    return {
      tree,
      items: getTreeItems(tree),
      search: makeCatalogueSearch(inScope(enumerateAllInstructions), {
        isUsable: makeUsableCheck(accessor.get().getObjectsContainersList()),
        propertyNames: getPropertyNames(accessor.get()),
      }),
    };
  }, [isCondition, accessor, scope, catalogueToken]);
  // Agents and other windows edit objects while this dialog is open.
  const objectsRevision = useEditRevision(['objects', 'objectGroups', 'extensions']);
  // The body doesn't read objectsRevision either: accessor can stay the same while the objects
  // behind it change, and the revision makes the rows follow. Depending on isSearching instead of
  // the text rebuilds them when a search starts or ends, not on every key.
  const objectItems = useMemo(() => {
    const objects = accessor.get().getObjectsContainersList();
    return getObjectTreeItems({ scope, objects, getThumbnail, showGroupMembers: isSearching });
  }, [accessor, scope, getThumbnail, isSearching, objectsRevision]);
  // While an object is chosen, its row carries the selection, so the type of the instruction is
  // left out.
  const chosenType = chosenObjectName ? '' : getSwitchableTypeIdentifier(instruction.getType());
  // Joins the ids for both trees in one list, since both receive it through treeProps: the parents
  // among the object rows, then the groups that lead to the current instruction.
  const initiallyOpenedIds = useLazyValue(() => [
    ...getAllParentIds(objectItems),
    ...getInitiallyOpenedIds(catalogue.tree, chosenType),
  ]);

  const storeLabel = isCondition
    ? t('Search for new conditions in extensions')
    : t('Search for new actions in extensions');
  // Kept as a list of one or no rows so that it can be spread as it is, both after the free
  // instructions and after the search results.
  const storeItems: Item[] = hasExtensionStore
    ? [
        {
          id: 'more-instructions',
          name: storeLabel,
          choice: 'more-instructions',
          isSecondaryChoice: true,
          ignoresSearch: true,
          displayAsPrimaryButton: true,
        },
      ]
    : [];
  const resultsTitle = isCondition ? t('Conditions') : t('Actions');
  const resultsItems = isSearching
    ? getResultsItems(catalogue.search(searchText), searchText, resultsTitle, storeItems)
    : [];

  const openStore = () => setIsStoreOpen(true);
  const treeProps = {
    initiallyOpenedNodeIds: initiallyOpenedIds,
    // Object rows are compared by name and instruction rows by type. The string choice is excluded
    // first, and never shows as selected.
    isSelected: (choice: Choice) =>
      choice !== 'more-instructions' &&
      ('objectName' in choice ? choice.objectName === chosenObjectName : choice.type === chosenType),
    onChoose: (choice: Choice) => {
      if (choice === 'more-instructions') openStore();
      else if ('objectName' in choice) props.onChooseObject(choice.objectName);
      else props.onChooseInstruction(choice.type);
    },
  };

  const browseHint = isCondition
    ? t('Choose an object first or browse the list of conditions.')
    : t('Choose an object first or browse the list of actions.');
  // Three cases: a search without matches offers the store when there is one, the same search
  // without a store shows only the hint, and an empty list outside a search explains why there are
  // no objects.
  const emptyState =
    isSearching && hasExtensionStore ? (
      <EmptyStatePlaceholder
        title={t('Nothing corresponding to your search')}
        description={browseHint}
        actionButtonId="more-instructions"
        actionLabel={storeLabel}
        onAction={openStore}
      />
    ) : (
      <CenteredEmptyMessage>{isSearching ? browseHint : getNoObjectsMessage(scope)}</CenteredEmptyMessage>
    );
  // A search overrides the tab, because its results are shown in the objects tree. The tab itself
  // isn't changed, so clearing the text brings back the one that was open.
  const showsObjects = isSearching || tab === 'objects';
  const freeLabel = isCondition ? t('Other conditions') : t('Other actions');

  return (
    <div
      id="instruction-or-object-selector"
      style={{ display: 'flex', flexDirection: 'column', flex: 1, minHeight: 0, minWidth: 0 }}
    >
      <SelectorSearchBar
        id="search-bar"
        value={typedText}
        onChange={setTypedText}
        tree={showsObjects ? objectsTree : freeTree}
        placeholder={isCondition ? msg('Search objects or conditions') : msg('Search objects or actions')}
        focusOnMount={props.focusOnMount}
      />
      {!isSearching && (
        <div style={{ flexShrink: 0, marginBottom: 4 }}>
          <Tabs
            variant="fullWidth"
            value={tab}
            onChange={props.state.setTab}
            options={[
              { value: 'objects', label: t('Objects') },
              { value: 'free-instructions', label: freeLabel },
            ]}
          />
        </div>
      )}
      <SelectorTreeView<Choice>
        {...treeProps}
        ref={objectsTree}
        aria-label={isSearching ? t('Search results') : t('Objects')}
        hidden={!showsObjects}
        items={[...objectItems, ...resultsItems]}
        searchText={searchText}
        forceAllOpened={!!currentlyRunningInAppTutorial}
        emptyState={emptyState}
      />
      <SelectorTreeView<Choice>
        {...treeProps}
        ref={freeTree}
        aria-label={freeLabel}
        hidden={showsObjects}
        items={[...catalogue.items, ...storeItems]}
      />
      {isStoreOpen && (
        <NestedDialogs>
          <ExtensionsSearchDialog
            project={scope.project}
            initialSearchText={searchText}
            closesWhenAdded
            onClose={() => {
              setIsStoreOpen(false);
              // Runs on every close, whether or not something was added, so that instructions from
              // a newly added extension can appear in the lists.
              props.state.reEnumerateInstructions();
            }}
          />
        </NestedDialogs>
      )}
    </div>
  );
}
