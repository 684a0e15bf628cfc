/*
 * Draws one effect as a panel that can be dragged: a header with the name, the type, the
 * visibility and a menu, and below it the fields of the parameters. The row reads straight from
 * the effect and passes its changes to the manager, so that they are recorded as edits of the
 * list's target. A drag starts in one row and ends in another, and the two communicate through the
 * `draggedEffect` ref that the list owns. A rename is checked here, applied through the manager,
 * then reported to the host.
 */
import type { Effect } from '@core/library';
import { PropertiesEditorByVisibility } from '@editor/properties/PropertiesEditor';
import { msg, t } from '@foundation/i18n';
import { usePreference, usePreferences } from '@foundation/preferences/usePreference';
import { IconButton } from '@ui/buttons/IconButton';
import { createDragSourceAndDropTarget } from '@ui/dragAndDrop/createDragSourceAndDropTarget';
import { DragHandle } from '@ui/dragAndDrop/DragHandle';
import { DropIndicator } from '@ui/dragAndDrop/DropIndicator';
import { SemiControlledTextField } from '@ui/fields/SemiControlledTextField';
import { MoreIcon, VisibilityIcon, VisibilityOffIcon } from '@ui/icons/icons';
import { Surface } from '@ui/layout/Surface';
import { scrollIntoViewThen } from '@ui/layout/scrollIntoViewThen';
import { ElementWithContextMenu } from '@ui/menus/ElementWithContextMenu';
import { MarkdownText } from '@ui/text/MarkdownText';
import { Text } from '@ui/text/Text';
import { type RefObject, useState } from 'react';
import { objectPreferences } from '../../preferences';
import type { EffectsListProps } from '../EffectsList';
import type { EnumeratedEffectMetadata } from '../effectsCatalogue';
import type { EffectsManager } from '../useManageEffects';

/** A type for each section, so that effects stay in theirs. */
const draggables = {
  '2d': createDragSourceAndDropTarget('2d-effects-list', { touchDragStart: 'immediate' }),
  '3d': createDragSourceAndDropTarget('3d-effects-list', { touchDragStart: 'immediate' }),
};

interface EffectRowProps {
  list: EffectsListProps;
  manager: EffectsManager;
  effect: Effect;
  /** Missing when no extension declares the effect's type. */
  metadata: EnumeratedEffectMetadata | undefined;
  /**
   * The section this row stands in, not a property of the effect. It decides which rows accept a
   * drop.
   */
  dimension: '2d' | '3d';
  /**
   * Shared by the rows of both sections. It keeps its last value after a drag, so it has a meaning
   * only during a drop.
   */
  draggedEffect: RefObject<Effect | null>;
  /**
   * -1 moves the effect one row up in its section and 1 moves it one row down.
   */
  onMove: (step: -1 | 1) => void;
}

export function EffectRow(props: EffectRowProps) {
  const { list, manager, effect, metadata, dimension, draggedEffect, onMove } = props;
  const areParameterNamesShown = usePreference(objectPreferences.showEffectParameterNames);
  const { set: setPreference } = usePreferences();
  // Holds the message about the last refused name. The effect keeps its old name meanwhile.
  const [nameError, setNameError] = useState<string | null>(null);
  const Draggable = draggables[dimension];
  const { isListLocked } = list;

  // Runs when the name field is committed. A refused name changes nothing but the error text, so
  // the effect and the events that refer to it stay in step.
  function rename(newName: string) {
    const oldName = effect.getName();
    // This test must come before the search for a taken name, which would find the effect itself
    // and refuse its own name.
    if (newName === oldName) return;
    if (!newName) return setNameError(t('Effects cannot have empty names'));
    // Names have to be unique in the container, because events and the mark of the effect just
    // added find an effect by its name.
    if (list.effectsContainer.hasEffectNamed(newName))
      return setNameError(t('The effect name {newName} is already taken', { newName }));
    setNameError(null);
    manager.editEffects(() => effect.setName(newName));
    // Follows the change, so the host finds the effect under its new name already. `oldName` had
    // to be read before `setName` for the same reason.
    list.onEffectsRenamed(oldName, newName);
  }

  // Built when the menu opens, so that it reflects the clipboard and the lock of the latest
  // render. Copying stays possible in a locked list since it doesn't change the list.
  const buildMenuTemplate = () => [
    { label: t('Delete'), enabled: !isListLocked, click: () => manager.removeEffect(effect) },
    { label: t('Copy'), click: () => manager.copyEffect(effect) },
    {
      label: t('Paste'),
      enabled: !isListLocked && manager.isClipboardContainingEffects,
      // The pasted effects go before this one, unlike the paste button of the list, which puts
      // them at the end.
      click: () => manager.pasteEffectsBefore(effect),
    },
    { type: 'separator' as const },
    {
      type: 'checkbox' as const,
      label: t('Show Properties Names'),
      checked: areParameterNamesShown,
      // The preference is shared, so the switch applies to the rows of all effects and not to this
      // one alone.
      click: () => setPreference(objectPreferences.showEffectParameterNames, !areParameterNamesShown),
    },
  ];

  const header = (
    <>
      <Text noMargin noShrink color="secondary">
        {t('Effect name:')}
      </Text>
      <div style={{ flex: '1 1 120px' }}>
        <SemiControlledTextField
          commitOnBlur
          fullWidth
          disabled={isListLocked}
          translatableHintText={msg('Enter the effect name')}
          value={effect.getName()}
          errorText={nameError}
          onChange={rename}
        />
      </div>
      <Text noMargin noShrink color="secondary">
        {t('Type:')}
      </Text>
      <Text noMargin style={{ flex: '1 1 120px' }}>
        {metadata?.fullName ?? effect.getEffectType()}
      </Text>
      <IconButton
        id="effect-visibility"
        size="small"
        tooltip={effect.isEnabled() ? msg('Hide effect') : msg('Show effect')}
        onClick={() => manager.editEffects(() => effect.setEnabled(!effect.isEnabled()))}
      >
        {effect.isEnabled() ? <VisibilityIcon /> : <VisibilityOffIcon />}
      </IconButton>
      <ElementWithContextMenu
        element={
          <IconButton size="small" aria-label={t('More actions')}>
            <MoreIcon />
          </IconButton>
        }
        buildMenuTemplate={buildMenuTemplate}
      />
    </>
  );

  // Without metadata there is no schema to build fields from, so an effect of an unknown type
  // shows its header alone and can still be renamed or deleted. The fields write into the effect
  // themselves, which is why `editEffects` is called without a change: it only has to record what
  // was done.
  const body = metadata && (
    <div style={{ padding: '0 16px 12px' }}>
      <Text size="body2" color="secondary" displayAsBlockContainer>
        <MarkdownText source={metadata.description} />
      </Text>
      <PropertiesEditorByVisibility
        schema={metadata.parametersSchema}
        instances={[effect]}
        project={list.editTarget.place.project}
        projectScopedContainersAccessor={list.projectScopedContainersAccessor}
        placeholder={t('There is nothing to configure for this effect.')}
        onInstancesModified={() => manager.editEffects()}
        renderExtraDescriptionText={
          areParameterNamesShown
            ? (parameterName) => t('Property name in events: `{parameterName}`', { parameterName })
            : undefined
        }
      />
    </div>
  );

  // The name is enough to find the new effect, as names are unique in the container. Its panel is
  // scrolled into view, and the manager then forgets the name, so that later renders don't scroll
  // again.
  const isJustAdded = manager.justAddedEffectName === effect.getName();
  return (
    <Draggable
      beginDrag={() => {
        // The drag itself carries an empty object. The row that receives the drop finds the effect
        // in this ref instead.
        draggedEffect.current = effect;
        return {};
      }}
      canDrag={() => !isListLocked}
      canDrop={() => true}
      drop={() => {
        // The effect may have been deleted while it was dragged, so it is moved only if it is
        // still alive.
        if (draggedEffect.current?.isAlive) manager.moveEffect(draggedEffect.current, effect);
      }}
    >
      {({ connectDragSource, connectDropTarget, isOver, canDrop }) =>
        connectDropTarget(
          <div>
            {isOver && <DropIndicator canDrop={canDrop} />}
            <Surface
              background="medium"
              variant="outlined"
              ref={isJustAdded ? scrollIntoViewThen(manager.resetJustAddedEffectName) : undefined}
            >
              <div style={{ display: 'flex', alignItems: 'center', flexWrap: 'wrap', gap: 8, padding: 8 }}>
                {connectDragSource(
                  <span>
                    <DragHandle disabled={isListLocked} onMove={onMove} />
                  </span>,
                )}
                {header}
              </div>
              {body}
            </Surface>
          </div>,
        )
      }
    </Draggable>
  );
}
