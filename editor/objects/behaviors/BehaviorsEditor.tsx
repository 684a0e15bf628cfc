/*
 * Shows the behaviors that the edited objects have in common, as a list of panels or as an
 * invitation to add a first one. The manager from useManageObjectBehaviors holds the actions (add,
 * copy, paste, remove) and the dialog to add a behavior; it is shared with the panels, which also
 * receive the props of this component as their editor. What is listed is read again from the
 * objects at each render, so a change shows up once something renders this component.
 */
import type { LayersContainer } from '@core/library';
import { listBehaviorNamesCommonToObjects } from '@editor/project/objects/behaviors';
import type { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import { t } from '@foundation/i18n';
import { PasteIcon } from '@ui/icons/icons';
import { Column } from '@ui/layout/Column';
import { EmptyStatePlaceholder } from '@ui/status/EmptyStatePlaceholder';
import { Text } from '@ui/text/Text';
import { useWindowSize } from '@ui/window/useWindowSize';
import { PanelsList } from '../internal/PanelsList';
import { BehaviorPanel } from './internal/BehaviorPanel';
import { type ManageObjectBehaviorsOptions, useManageObjectBehaviors } from './useManageObjectBehaviors';

export interface BehaviorsEditorProps extends ManageObjectBehaviorsOptions {
  layersContainer: LayersContainer;
  projectScopedContainersAccessor: ProjectScopedContainersAccessor;
  /**
   * When true, an empty list shows a plain message in place of the button to add.
   */
  isListLocked: boolean;
  /**
   * Receives the two halves of a type, such as "Physics2" and "Physics2Behavior" for
   * "Physics2::Physics2Behavior".
   */
  openBehaviorEvents(extensionName: string, behaviorName: string): void;
}

export function BehaviorsEditor(props: BehaviorsEditorProps) {
  const manager = useManageObjectBehaviors(props);
  const { isMobile } = useWindowSize();
  const names = listBehaviorNamesCommonToObjects(props.objects);
  const canPaste = manager.canPasteBehaviors();
  const addLabel = isMobile ? t('Add') : t('Add a behavior');

  // This return comes after the hooks, which React needs to run in the same order at each render.
  // It leaves out the dialog too, as nothing can be added here.
  if (names.length === 0 && props.isListLocked)
    return (
      <Column expand noMargin alignItems="center" justifyContent="center">
        <Text size="block-title">{t('No behavior')}</Text>
        <Text noMargin>{t('There is no behavior to set up for this object.')}</Text>
      </Column>
    );

  // The dialog sits beside the list, not inside one of its two branches, so it stays mounted when
  // a first behavior turns the empty state into a list.
  return (
    <>
      {names.length === 0 ? (
        <Column expand noMargin justifyContent="center">
          <EmptyStatePlaceholder
            title={t('Add your first behavior')}
            description={t('Behaviors add features to objects in a matter of clicks.')}
            helpPagePath="/behaviors"
            tutorialId="intro-behaviors-and-functions"
            actionButtonId="add-behavior-button"
            actionLabel={addLabel}
            onAction={manager.openNewBehaviorDialog}
            secondaryActionLabel={canPaste ? t('Paste') : undefined}
            secondaryActionIcon={<PasteIcon />}
            onSecondaryAction={manager.pasteBehaviors}
          />
        </Column>
      ) : (
        <PanelsList
          copyAllLabel={isMobile ? t('Copy all') : t('Copy all behaviors')}
          addLabel={addLabel}
          addButtonId="add-behavior-button"
          canPaste={canPaste}
          isListLocked={props.isListLocked}
          onCopyAll={manager.copyAllBehaviors}
          onPaste={manager.pasteBehaviors}
          onAdd={manager.openNewBehaviorDialog}
        >
          {names.map((name) => (
            <BehaviorPanel key={name} name={name} editor={props} manager={manager} />
          ))}
        </PanelsList>
      )}
      {manager.newBehaviorDialog}
    </>
  );
}
