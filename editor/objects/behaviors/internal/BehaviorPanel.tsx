/*
 * Shows one behavior, found by name on all the edited objects, as a folding section with its
 * editor, help and menu. What is displayed comes from the first object, while changes go to the
 * behaviors of all of them. The behaviors are mutated in place, which React can't notice, so
 * onBehaviorUpdated reports an edit for each object and then forces a render. Adding, removing,
 * copying and pasting are left to the manager shared with the list.
 */
import { edit } from '@editor/project/edits/edit';
import {
  hasMultiplayerObjectBehavior,
  multiplayerObjectBehaviorType,
} from '@editor/project/objects/behaviors';
import { useForceUpdate } from '@foundation/hooks/useForceUpdate';
import { msg, t } from '@foundation/i18n';
import { HelpIconButton } from '@ui/buttons/HelpButton';
import { IconButton } from '@ui/buttons/IconButton';
import { DeleteIcon, MoreIcon } from '@ui/icons/icons';
import { outlineIcon } from '@ui/icons/outlineIcon';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { FoldingSection, FoldingSectionBody, FoldingSectionHeader } from '@ui/layout/FoldingSection';
import { scrollIntoViewThen } from '@ui/layout/scrollIntoViewThen';
import { IconContainer } from '@ui/media/IconContainer';
import { ElementWithContextMenu } from '@ui/menus/ElementWithContextMenu';
import type { MenuItemTemplate } from '@ui/menus/MenuItemTemplate';
import { EmptyMessage } from '@ui/status/EmptyMessage';
import { TutorialHints } from '@ui/status/TutorialHints';
import { Text } from '@ui/text/Text';
import { Link2, Unlink2 } from 'lucide-react';
import { type ReactNode, Suspense } from 'react';
import { getTutorialIdsForBehaviorType } from '../../suggestedTutorials';
import { BehaviorEditorsRegistry } from '../BehaviorEditorsRegistry';
import type { BehaviorsEditorProps } from '../BehaviorsEditor';
import { getBehaviorMetadata } from '../enumerateBehaviorsMetadata';
import type { BehaviorsManager } from '../useManageObjectBehaviors';

const SynchronizedIcon = outlineIcon(Link2);
const NotSynchronizedIcon = outlineIcon(Unlink2);

interface BehaviorPanelProps {
  /**
   * Identifies the behavior on each object, so it must be one that they all have.
   */
  name: string;
  editor: BehaviorsEditorProps;
  manager: BehaviorsManager;
}

const Title = ({ name, children }: { name: string; children: ReactNode }) => (
  <span style={{ display: 'flex', alignItems: 'center', gap: 8, minWidth: 0 }}>
    {children}
    <Text
      id={`behavior-${name}-name-text-field`}
      size="sub-title"
      noMargin
      displayInlineAsSpan
      allowBrowserAutoTranslate={false}
    >
      {name}
    </Text>
  </span>
);

/**
 * Needs at least one object: the type, the folding and the synchronization are read from the first
 * one.
 */
export function BehaviorPanel({ name, editor, manager }: BehaviorPanelProps) {
  const { place, objects, isListLocked } = editor;
  const forceUpdate = useForceUpdate();
  const behaviors = objects.map((object) => object.getBehavior(name));
  const first = behaviors[0]!;
  const type = first.getTypeName();
  const metadata = getBehaviorMetadata(type);
  // Built from the name, not the type, as the name is what tells the panels of the list apart.
  const id = `behavior-parameters-${name}`;

  // The type can be missing when its extension was removed. There is then no editor, menu or icon
  // to rely on, so the panel is reduced to the name, an explanation and the deletion.
  if (vn.MetadataProvider.isBadBehaviorMetadata(metadata))
    return (
      <FoldingSection id={id} defaultExpanded>
        <FoldingSectionHeader
          actions={
            <IconButton size="small" tooltip={msg('Delete')} onClick={() => manager.removeBehavior(name)}>
              <DeleteIcon />
            </IconButton>
          }
        >
          <Title name={name}>{t('Unknown behavior')}</Title>
        </FoldingSectionHeader>
        <FoldingSectionBody>
          <EmptyMessage>
            {t(
              'This behavior is unknown. It might be a behavior that was defined in an extension and that was later removed. You should delete it.',
            )}
          </EmptyMessage>
        </FoldingSectionBody>
      </FoldingSection>
    );

  // Shared by the editors and the synchronization button. The edit is reported object by object,
  // since each one holds its own behavior.
  function onBehaviorUpdated(): void {
    for (const object of objects) edit({ kind: 'objects', place, object });
    forceUpdate();
  }

  const isSynchronized = first.isSynchronizedOverNetwork();
  // Absent for the multiplayer behavior itself, and when at least one of the objects lacks that
  // behavior.
  const synchronizationButton = type !== multiplayerObjectBehaviorType &&
    objects.every(hasMultiplayerObjectBehavior) && (
      <IconButton
        id={`behavior-${name}-network-synchronization-button`}
        size="small"
        tooltip={
          isSynchronized
            ? msg('Synchronized with other players')
            : msg(
                'Not synchronized: when this behavior is enabled, disabled or changed, other players are not affected. Useful for behaviors handling the player inputs.',
              )
        }
        onClick={() => {
          // They all take the opposite of the first one, which evens out mixed states: with the
          // first synchronized and the second not, a click leaves both unsynchronized.
          for (const behavior of behaviors) behavior.setSynchronizedOverNetwork(!isSynchronized);
          onBehaviorUpdated();
        }}
      >
        {isSynchronized ? <SynchronizedIcon /> : <NotSynchronizedIcon />}
      </IconButton>
    );

  // The clipboard is checked when the menu is built, so the state of "Paste" isn't tied to the
  // last render of the panel.
  function buildMenuTemplate(): MenuItemTemplate[] {
    // "Physics2::Physics2Behavior" gives "Physics2" and "Physics2Behavior". The defaults keep both
    // as strings if the separator is absent.
    const [extensionName = '', behaviorName = ''] = type.split('::');
    // Added at the end of the menu, with its separator, when the project itself defines the
    // behavior with events; the others have no events to open.
    const editing: MenuItemTemplate[] = [
      { type: 'separator' },
      { label: t('Edit this behavior'), click: () => editor.openBehaviorEvents(extensionName, behaviorName) },
    ];
    return [
      { label: t('Delete'), enabled: !isListLocked, click: () => manager.removeBehavior(name) },
      { label: t('Copy'), click: () => manager.copyBehavior(name) },
      {
        label: t('Paste'),
        enabled: !isListLocked && manager.canPasteBehaviors(),
        click: manager.pasteBehaviors,
      },
      ...(place.project.hasEventsBasedBehavior(type) ? editing : []),
    ];
  }

  // The registry returns the same component for a given type at each render. One created here
  // would be a new type for React, which would remount the editor and lose its state.
  const Editor = BehaviorEditorsRegistry.getEditor(type);
  // May be empty, in which case the title has no icon.
  const icon = metadata.getIconFilename();
  // The panel of a behavior that was just added scrolls into view, then has the manager forget the
  // name, so that later renders don't scroll to it again.
  return (
    <FoldingSection
      id={id}
      costlyBody
      ref={
        manager.justAddedBehaviorName === name
          ? scrollIntoViewThen(manager.resetJustAddedBehaviorName)
          : undefined
      }
      expanded={!first.isFolded()}
      onChange={(_event, isExpanded) => {
        // The folding is stored on the first object's behavior and isn't reported as an edit. The
        // render is forced because the expanded state is read back from that behavior.
        first.setFolded(!isExpanded);
        forceUpdate();
      }}
    >
      <FoldingSectionHeader
        actions={
          <>
            {synchronizationButton}
            <HelpIconButton size="small" helpPagePath={metadata.getHelpPath()} />
            <ElementWithContextMenu
              element={
                <IconButton size="small" aria-label={t('More actions')}>
                  <MoreIcon />
                </IconButton>
              }
              buildMenuTemplate={buildMenuTemplate}
            />
          </>
        }
      >
        <Title name={name}>
          {icon && <IconContainer src={icon} alt={metadata.getFullName()} size={20} isFlat />}
        </Title>
      </FoldingSectionHeader>
      <FoldingSectionBody>
        <ColumnStack noMargin expand>
          <TutorialHints tutorialIds={getTutorialIdsForBehaviorType(type)} />
          <Suspense>
            <Editor
              behaviors={behaviors}
              project={place.project}
              object={objects.length === 1 ? objects[0]! : null}
              layersContainer={editor.layersContainer}
              projectScopedContainersAccessor={editor.projectScopedContainersAccessor}
              onBehaviorUpdated={onBehaviorUpdated}
            />
          </Suspense>
        </ColumnStack>
      </FoldingSectionBody>
    </FoldingSection>
  );
}
