/*
 * Lists the behaviors that some objects have in common and applies each change to all of these
 * objects. A manager hook handles adding and removing, while property and synchronization changes
 * are written straight to the behaviors and then reported as edits. The first object's behavior
 * stands for the others where one answer is needed, such as the type, the schema or the fold
 * state.
 */
import type { Behavior, vnObject } from '@core/library';
import { getBehaviorMetadata } from '@editor/objects/behaviors/enumerateBehaviorsMetadata';
import { useManageObjectBehaviors } from '@editor/objects/behaviors/useManageObjectBehaviors';
import { edit } from '@editor/project/edits/edit';
import {
  hasMultiplayerObjectBehavior,
  listBehaviorNamesCommonToObjects,
  multiplayerObjectBehaviorType,
} from '@editor/project/objects/behaviors';
import { useExtensions } from '@editor/workbench/useExtensions';
import { msg, t } from '@foundation/i18n';
import { DeleteIcon } from '@ui/icons/icons';
import { scrollIntoViewThen } from '@ui/layout/scrollIntoViewThen';
import { areListsLocked } from '../../../model/SceneTarget';
import { useSceneEditor } from '../../../model/useSceneEditor';
import { NotSynchronizedIcon, SynchronizedIcon } from '../icons';
import { BehaviorFields } from './BehaviorFields';
import { FoldableItemPanel, FoldableSection, type Folding, TitleBarButton } from './FoldableSection';
import { accessProperties, BehaviorIcon, FullEditorButton, Hint, TextWithHelpLink } from './PanelParts';

interface BehaviorsSectionProps extends Folding {
  /** One object, or the members of a group: every change goes to all of them. */
  objects: readonly vnObject[];
  /**
   * Left out, neither the section's title bar nor the items offer the button.
   */
  onOpenFullEditor?(): void;
}

export function BehaviorsSection({ objects, ...section }: BehaviorsSectionProps) {
  const { target } = useSceneEditor();
  const { onCreateNewExtensionWithBehavior } = useExtensions();
  const manager = useManageObjectBehaviors({ place: target, objects, onCreateNewExtensionWithBehavior });
  const isLocked = areListsLocked(target);
  // Only shared names are listed, which is what allows each object to be asked for the behavior by
  // name below.
  const names = listBehaviorNamesCommonToObjects(objects);
  const add = () => {
    // Unfold first: a folded section doesn't render its items, so the added behavior would have no
    // element to scroll to.
    if (section.isFolded) section.toggleFolded();
    manager.openNewBehaviorDialog();
  };
  const reportEdits = () => {
    // An edit names one object, so a group of three members reports three edits.
    for (const object of objects) edit({ kind: 'objects', place: target, object });
  };

  function renderBehavior(name: string) {
    const behaviors = objects.map((object) => object.getBehavior(name));
    const first = behaviors[0]!;
    const type = first.getTypeName();
    const metadata = getBehaviorMetadata(type);
    // Read from the first behavior and written inverted to all. If the first is synchronized and
    // the second isn't, one click turns both off and the next turns both on.
    const isSynchronized = first.isSynchronizedOverNetwork();
    const toggleSynchronization = () => {
      for (const behavior of behaviors) behavior.setSynchronizedOverNetwork(!isSynchronized);
      reportEdits();
    };
    // The key is the address of the native behavior, so a behavior made anew under the same name
    // gets a new panel. The ref is set just for the behavior that was added last, and the scroll
    // then resets that name so that later renders don't scroll again. Properties come from the
    // first behavior, but BehaviorFields reads and writes the values of each. The object goes into
    // the options only when there is exactly one, since no single object would fit a group.
    return (
      <FoldableItemPanel
        key={first.ptr}
        ref={
          manager.justAddedBehaviorName === name
            ? scrollIntoViewThen(manager.resetJustAddedBehaviorName)
            : undefined
        }
        item={first}
        titleIcon={<BehaviorIcon metadata={metadata} />}
        titleBarButtons={
          <>
            {objects.every(hasMultiplayerObjectBehavior) && type !== multiplayerObjectBehaviorType && (
              <TitleBarButton
                id="behavior-network-synchronization"
                icon={isSynchronized ? SynchronizedIcon : NotSynchronizedIcon}
                label={
                  isSynchronized
                    ? msg('Synchronized with other players')
                    : msg(
                        'Not synchronized: when this behavior is enabled, disabled or changed, other players are not affected. Useful for behaviors handling the player inputs.',
                      )
                }
                onClick={toggleSynchronization}
              />
            )}
            {!isLocked && (
              <TitleBarButton
                id="remove-behavior"
                icon={DeleteIcon}
                label={msg('Remove behavior')}
                onClick={() => manager.removeBehavior(name)}
              />
            )}
          </>
        }
      >
        <BehaviorFields<Behavior>
          behaviorType={type}
          items={behaviors}
          onModified={reportEdits}
          options={{
            ...accessProperties,
            properties: first.getProperties(),
            defaultValueProperties: metadata.getProperties(),
            object: objects.length === 1 ? objects[0] : undefined,
            layersContainer: target.layersContainer,
            propertyGroups: metadata.getPropertyGroups(),
          }}
        />
        {section.onOpenFullEditor && (
          <FullEditorButton label={metadata.getOpenFullEditorLabel()} onClick={section.onOpenFullEditor} />
        )}
      </FoldableItemPanel>
    );
  }

  // The dialog sits beside the section and not inside it, so folding the section doesn't take the
  // dialog away. With locked lists, onAdd is undefined and the Add button isn't shown.
  return (
    <>
      <FoldableSection title={t('Behaviors')} {...section} onAdd={isLocked ? undefined : add}>
        {names.length === 0 && (
          <Hint>
            <TextWithHelpLink id="There are no <0>behaviors</0> on this object." helpPagePath="/behaviors" />
          </Hint>
        )}
        {names.map(renderBehavior)}
      </FoldableSection>
      {manager.newBehaviorDialog}
    </>
  );
}
