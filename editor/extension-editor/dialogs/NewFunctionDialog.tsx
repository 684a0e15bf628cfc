/*
 * Offers the kinds of function that can be added to the owner and reports the pick as a function
 * type with a name. The owner decides which set of texts and lifecycle functions is used. Plain
 * kinds come with a null name, while a lifecycle function comes with its fixed name and is
 * disabled once the owner has it. The less common lifecycle functions stay hidden behind a toggle.
 */
import { type ExtensionScope, getFunctionsContainer } from '@editor/extensions/edits/ExtensionScope';
import type { NewFunctionChoice } from '@editor/extensions/edits/functionEdits';
import { i18n, type MessageDescriptor, msg } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { outlineIcon } from '@ui/icons/outlineIcon';
import { Row } from '@ui/layout/Row';
import { List } from '@ui/lists/List';
import { Subheader } from '@ui/text/Subheader';
import { ChevronsDownUp, ChevronsUpDown } from 'lucide-react';
import { useState } from 'react';
import { getEventsFunctionIconSrc } from '../functionsList/getEventsFunctionIconSrc';
import { ChoiceDialog, DescribedChoice } from './ChoiceDialog';
import { behaviorMethodChoices, extensionFunctionChoices, objectMethodChoices } from './newFunctionChoices';

const ExpandIcon = outlineIcon(ChevronsUpDown);
const CollapseIcon = outlineIcon(ChevronsDownUp);

/**
 * Each first element is used as a key of vn.EventsFunction and of choices.kinds, so it must match
 * both. Without "as const" it would widen to string and no longer be accepted as a key of kinds.
 */
const plainKinds = [
  ['Action', msg('Action')],
  ['Condition', msg('Condition')],
  ['Expression', msg('Expression')],
] as const;

interface NewFunctionDialogProps {
  owner: ExtensionScope;
  onChoose(choice: NewFunctionChoice): void;
  onCancel(): void;
}

/**
 * A behavior is tested first, so it wins if the scope has both. A scope with neither gets the
 * choices for free functions of the extension.
 */
function getChoices({ eventsBasedBehavior, eventsBasedObject }: ExtensionScope) {
  if (eventsBasedBehavior) return behaviorMethodChoices;
  return eventsBasedObject ? objectMethodChoices : extensionFunctionChoices;
}

/** Asks what kind of function to add to an extension, a behavior or an object. */
export function NewFunctionDialog({ owner, onChoose, onCancel }: NewFunctionDialogProps) {
  // Starts folded each time the dialog is mounted.
  const [isAdvancedShown, setAdvancedShown] = useState(false);
  const choices = getChoices(owner);
  const functions = getFunctionsContainer(owner);
  // An owner that still has onOwnerRemovedFromScene counts as having onDestroy, so the two cannot
  // be added side by side.
  const isPresent = (name: string) =>
    functions.hasEventsFunctionNamed(name) ||
    // Its former name.
    (name === 'onDestroy' && functions.hasEventsFunctionNamed('onOwnerRemovedFromScene'));

  // A null name skips the presence test, so an action, condition or expression can be added any
  // number of times. The label is also the React key and must be unique within its list.
  const renderChoice = (choice: NewFunctionChoice, label: string, description: MessageDescriptor) => (
    <DescribedChoice
      key={label}
      iconSrc={getEventsFunctionIconSrc(choice.functionType, choice.name)}
      name={label}
      description={i18n._(description)}
      disabled={!!choice.name && isPresent(choice.name)}
      onChoose={() => onChoose(choice)}
    />
  );
  // An empty record gives false, which React renders as nothing, so no heading is left without a
  // list. That is the case for the common lifecycle functions of an extension. Every lifecycle
  // function is created as an action, and its name is shown untranslated as the label.
  const renderLifecycle = (heading: MessageDescriptor, descriptions: Record<string, MessageDescriptor>) =>
    Object.keys(descriptions).length > 0 && (
      <>
        <Subheader>{i18n._(heading)}</Subheader>
        <List>
          {Object.entries(descriptions).map(([name, description]) =>
            renderChoice({ functionType: vn.EventsFunction.Action, name }, name, description),
          )}
        </List>
      </>
    );

  return (
    <ChoiceDialog title={i18n._(choices.title)} helpPagePath={choices.helpPagePath} onCancel={onCancel}>
      <List>
        {plainKinds.map(([kind, label]) =>
          renderChoice(
            { functionType: vn.EventsFunction[kind], name: null },
            i18n._(label),
            choices.kinds[kind],
          ),
        )}
      </List>
      {renderLifecycle(msg('Lifecycle methods'), choices.lifecycle)}
      {isAdvancedShown && renderLifecycle(choices.advancedHeading, choices.advancedLifecycle)}
      <Row justifyContent="center">
        <FlatButton
          label={i18n._(isAdvancedShown ? choices.hideAdvancedLabel : choices.showAdvancedLabel)}
          leftIcon={isAdvancedShown ? <CollapseIcon /> : <ExpandIcon />}
          onClick={() => setAdvancedShown(!isAdvancedShown)}
        />
      </Row>
    </ChoiceDialog>
  );
}
