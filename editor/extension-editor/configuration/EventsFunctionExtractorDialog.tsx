/*
 * Makes a function from the selected events right when the dialog opens, lets the user edit that
 * function, and hands it to onCreate. The outer component owns the function and deletes it on
 * unmount. The form changes the function in place and holds only the chosen extension in state, so
 * it has to ask for a render after renaming. Warnings are worked out from what the extraction
 * reported. Names are made unique on each change and checked once more on creation.
 */
import type { EventsFunction } from '@core/library';
import type { EventsFunctionExtractorDialogProps } from '@editor/events-sheet/EventsFunctionExtractorContext';
import {
  canCreateEventsFunction,
  createNewExtensionChoice,
  getUniqueExtensionName,
  getUniqueFunctionName,
  hasTooManyParameters,
} from '@editor/events-sheet/eventsFunctionNaming';
import { type Extraction, makeFunctionFromEvents } from '@editor/extensions/edits/makeFunctionFromEvents';
import { getExtensions } from '@editor/project/extensions';
import { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import { useForceUpdate } from '@foundation/hooks/useForceUpdate';
import { useLazyValue } from '@foundation/hooks/useLazyValue';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { msg, t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { HelpButton } from '@ui/buttons/HelpButton';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { DismissableNoticeMessage } from '@ui/status/DismissableNoticeMessage';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { useLayoutEffect, useState } from 'react';
import { EventsFunctionParametersEditor } from './internal/EventsFunctionParametersEditor';
import { EventsFunctionPropertiesEditor } from './internal/EventsFunctionPropertiesEditor';
import { SelectRow, TextRow } from './internal/fields';

export function EventsFunctionExtractorDialog(props: EventsFunctionExtractorDialogProps) {
  const [extraction, setExtraction] = useState<Extraction | null>(null);
  const makeFunction = useStableCallback(() =>
    makeFunctionFromEvents(props.projectScopedContainersAccessor, props.serializedEvents, props.outerEvents),
  );
  // An effect, and not a lazy value, so that each function made has a cleanup that deletes it. As
  // a layout effect it fills the dialog before the browser paints.
  useLayoutEffect(() => {
    const made = makeFunction();
    setExtraction(made);
    // The function doesn't outlive the dialog: whoever gets it from onCreate has to take what is
    // needed before the dialog unmounts.
    return () => made.eventsFunction.delete();
  }, []);
  // Nothing is shown before the effect has run, nor for a function that is already deleted. The
  // key gives each new function a fresh form.
  return (
    extraction?.eventsFunction.isAlive && (
      <ExtractionForm key={extraction.eventsFunction.ptr} {...props} {...extraction} />
    )
  );
}

function ExtractionForm({
  eventsFunction,
  changedVariableNames,
  boundInstructions,
  linkedSheets,
  createdAgain,
  ...props
}: EventsFunctionExtractorDialogProps & Extraction) {
  const { project, eventsFunctionsExtension: origin } = props.projectScopedContainersAccessor.getScope();
  // The scope has just the project and the new function, not the scene or extension of the events,
  // so the fields below see what the function itself will see.
  const accessor = useLazyValue(() => new ProjectScopedContainersAccessor({ project, eventsFunction }));
  const forceUpdate = useForceUpdate();
  // A new extension never takes over an existing name: the wanted one is made unique first. Also
  // used as the initial state, where React passes no argument and the default name applies.
  const getNewExtension = (name = 'MyExtension') => ({
    name: getUniqueExtensionName(project, name),
    isNew: true,
  });
  const [extension, setExtension] = useState(getNewExtension);
  // Computed again in each render, because the name of the function is not in the state.
  const canCreate = canCreateEventsFunction(project, extension.name, eventsFunction);
  // Only a function in the extension that the events come from can reach the variables of that
  // extension. For another choice the list is empty.
  const sharedVariables =
    origin?.getName() === extension.name ? [origin.getGlobalVariables(), origin.getSceneVariables()] : [];
  // If the events change "Score" and "Lives", and only "Score" is a variable of the origin,
  // choosing the origin leaves "Lives" in the warning. Choosing another extension leaves both.
  const unreachableNames = changedVariableNames.filter(
    (name) => !sharedVariables.some((variables) => variables.has(name)),
  );
  // Instructions and linked sheets share one warning, since both stop working for the same reason:
  // the events move elsewhere.
  const misplaced = [
    ...boundInstructions,
    ...linkedSheets.map((name) => `${t('Include events from')} ${name}`.trim()),
  ];

  // The only way to change either name. A name that is free in one extension may be taken in the
  // next, so the function's name is made unique for the target each time.
  function setNames(target: typeof extension, functionName = eventsFunction.getName()): void {
    eventsFunction.setName(getUniqueFunctionName(project, target.name, functionName));
    setExtension(target);
    // A new function name comes with the same extension object, for which React skips the render.
    // The text field would then keep showing the old name.
    forceUpdate();
  }

  // Also called by the dialog's onApply, which the disabled state of the button doesn't stop.
  function create(): void {
    // The result of the last render. It covers what the user can see, while the check below asks
    // the project again.
    if (!canCreate) return;
    // An agent may have added a function of that name: the user sees the next free one before it is used.
    if (!canCreateEventsFunction(project, extension.name, eventsFunction)) {
      // With "MyFunction" taken meanwhile, this shows "MyFunction2" and creates nothing. The next
      // click uses it.
      setNames(extension);
      return;
    }
    // Without a sentence, the call would be an empty line in the sheet.
    if (!eventsFunction.getSentence()) eventsFunction.setSentence(getDefaultSentence(eventsFunction));
    props.onCreate(extension.name, eventsFunction);
  }

  return (
    <Dialog
      open
      id="events-function-extractor-dialog"
      title={t('Extract the events in a function')}
      maxWidth="sm"
      cannotBeDismissed
      onApply={create}
      actions={[
        <FlatButton key="cancel" label={t('Cancel')} onClick={props.onClose} />,
        <DialogPrimaryButton
          key="create"
          primary
          label={t('Create')}
          disabled={!canCreate}
          onClick={create}
        />,
      ]}
      secondaryActions={[<HelpButton key="help" helpPagePath="/events/functions/extract-events" />]}
    >
      <EventsFunctionParametersEditor accessor={accessor} freezeParameters>
        <DismissableNoticeMessage kind="info" identifier="function-extractor-explanation">
          {t(
            'After creating a function, it will be usable in the events sheet. Functions are grouped by extensions. Choose, or enter the name of a new extension, and a function name, then configure the function and its parameters.',
          )}
        </DismissableNoticeMessage>
        <SelectRow
          label={t('Extension')}
          description={t('Extension containing the new function')}
          value={extension.isNew ? createNewExtensionChoice : extension.name}
          options={[
            ...getExtensions(project).map((each) => ({
              value: each.getName(),
              label: each.getFullName() || each.getName(),
            })),
            { value: createNewExtensionChoice, label: msg('<Create a New Extension>') },
          ]}
          onChange={(name) =>
            setNames(name === createNewExtensionChoice ? getNewExtension() : { name, isNew: false })
          }
        />
        {extension.isNew && (
          <TextRow
            label={t('New extension name')}
            value={extension.name}
            onChange={(name) => setNames(getNewExtension(name))}
          />
        )}
        <TextRow
          label={t('Function name')}
          value={eventsFunction.getName()}
          onChange={(name) => setNames(extension, name)}
        />
        {unreachableNames.length > 0 && (
          <NoticeMessage kind="warning">
            {t(
              "A function can't change the variables of the events that call it. What uses these will no longer work: {0}.",
              { 0: unreachableNames.join(', ') },
            )}
          </NoticeMessage>
        )}
        {misplaced.length > 0 && (
          <NoticeMessage kind="warning">
            {t('These only work where the events are now, and not in the new function: {0}.', {
              0: misplaced.join(', '),
            })}
          </NoticeMessage>
        )}
        {createdAgain.length > 0 && (
          <NoticeMessage kind="warning">
            {t(
              'Where the new function creates these, what follows only concerns the new instances, not those that were picked before: {0}.',
              { 0: createdAgain.join(', ') },
            )}
          </NoticeMessage>
        )}
        {hasTooManyParameters(eventsFunction) && (
          <NoticeMessage kind="warning">
            {t(
              'This function will have a lot of parameters. Consider creating groups or functions for a smaller set of objects so that the function is easier to reuse.',
            )}
          </NoticeMessage>
        )}
        <EventsFunctionPropertiesEditor accessor={accessor} freezeEventsFunctionType />
      </EventsFunctionParametersEditor>
    </Dialog>
  );
}

/**
 * Builds a sentence from the name and a placeholder for each parameter that isn't a behavior. For
 * "MyFunction" with an object, its behavior and a number, it gives "MyFunction _PARAM1_,
 * _PARAM3_".
 */
function getDefaultSentence(eventsFunction: EventsFunction): string {
  // Placeholders count from 1 by position among all parameters. Behaviors are left out but keep
  // their number, so filtering them before numbering would shift those that follow.
  const placeholders = eventsFunction
    .getParameters()
    .parameters.flatMap((parameter, index) =>
      parameter.getValueTypeMetadata().isBehavior() ? [] : `_PARAM${index + 1}_`,
    );
  // Without placeholders the name is followed by a lone space, which trim removes.
  return `${eventsFunction.getFullName() || eventsFunction.getName()} ${placeholders.join(', ')}`.trim();
}
