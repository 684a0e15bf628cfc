/*
 * Lists the behaviors of one object as foldable panels, with their properties and buttons to
 * synchronize or remove them. Names are read from the object on each render and turned into
 * behaviors, whose fields write directly to them. Property and synchronization changes are
 * recorded as edits of the object, while adding and removing go through the behavior manager and
 * its dialog. Folding is only a view state and bypasses the edits.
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
import { useForceUpdate } from '@foundation/hooks/useForceUpdate';
import { msg, t } from '@foundation/i18n';
import { DeleteIcon } from '@ui/icons/icons';
import { areListsLocked } from '../../../model/SceneTarget';
import { useSceneEditor } from '../../../model/useSceneEditor';
import { NotSynchronizedIcon, SynchronizedIcon } from '../icons';
import { BehaviorFields } from '../sections/BehaviorFields';
import { FoldableSection, FoldableSubPanel, type Folding, TitleBarButton } from '../sections/FoldableSection';
import { BehaviorIcon, Hint, TextWithHelpLink } from '../sections/PanelParts';

export function ObjectBehaviorsSection({
  object,
  ...section
}: Folding & { object: vnObject; onOpenFullEditor(): void }) {
  const { target } = useSceneEditor();
  const manager = useManageObjectBehaviors({ place: target, objects: [object] });
  const forceUpdate = useForceUpdate();
  // A lock hides the buttons that add and remove behaviors. The properties and the synchronization
  // of existing behaviors stay editable.
  const isLocked = areListsLocked(target);
  // The helper for several objects is used with a list of one, so the names common to all are
  // simply those of this object.
  const names = listBehaviorNamesCommonToObjects([object]);
  // The change is optional. The synchronization button passes one to be run as part of the edit,
  // whereas onModified passes none, because onUpdateProperty has written the value itself and only
  // the record is needed.
  const editObject = (change?: () => void) => edit({ kind: 'objects', place: target, object }, change);

  function renderBehavior(behavior: Behavior) {
    const type = behavior.getTypeName();
    const metadata = getBehaviorMetadata(type);
    // Read once per render and inverted on click. The button appears only if the object has the
    // multiplayer behavior, and never on that behavior itself.
    const isSynchronized = behavior.isSynchronizedOverNetwork();
    return (
      <FoldableSubPanel
        key={behavior.ptr}
        title={behavior.getName()}
        titleIcon={<BehaviorIcon metadata={metadata} />}
        isFolded={behavior.isFolded()}
        toggleFolded={() => {
          // The flag lives on the behavior and not in React state, so the panel has to be rendered
          // again by hand.
          behavior.setFolded(!behavior.isFolded());
          forceUpdate();
        }}
        titleBarButtons={
          <>
            {hasMultiplayerObjectBehavior(object) && type !== multiplayerObjectBehaviorType && (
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
                onClick={() => editObject(() => behavior.setSynchronizedOverNetwork(!isSynchronized))}
              />
            )}
            {!isLocked && (
              <TitleBarButton
                id="remove-behavior"
                icon={DeleteIcon}
                label={msg('Remove behavior')}
                onClick={() => manager.removeBehavior(behavior.getName())}
              />
            )}
          </>
        }
      >
        <BehaviorFields<Behavior>
          behaviorType={type}
          items={[behavior]}
          onModified={() => editObject()}
          options={{
            properties: behavior.getProperties(),
            defaultValueProperties: metadata.getProperties(),
            object,
            layersContainer: target.layersContainer,
            propertyGroups: metadata.getPropertyGroups(),
            // Asks the behavior for its properties again on each read, so that a value just
            // written by updateProperty is seen rather than the one in the map built for this
            // render.
            getPropertyValue: (each, name) => each.getProperties().get(name).getValue(),
            onUpdateProperty: (each, name, value) => each.updateProperty(name, value),
          }}
        />
      </FoldableSubPanel>
    );
  }

  return (
    <>
      <FoldableSection
        title={t('Behaviors')}
        {...section}
        onAdd={isLocked ? undefined : manager.openNewBehaviorDialog}
      >
        {names.length === 0 && (
          <Hint>
            <TextWithHelpLink id="There are no <0>behaviors</0> on this object." helpPagePath="/behaviors" />
          </Hint>
        )}
        {names.map((name) => renderBehavior(object.getBehavior(name)))}
      </FoldableSection>
      {manager.newBehaviorDialog}
    </>
  );
}
