/** External layouts and external events take their objects from a scene, which the user chooses first. */
import type { Project } from '@core/library';
import { t } from '@foundation/i18n';
import FormControlLabel from '@mui/material/FormControlLabel';
import Radio from '@mui/material/Radio';
import RadioGroup from '@mui/material/RadioGroup';
import { FlatButton } from '@ui/buttons/FlatButton';
import { HelpButton } from '@ui/buttons/HelpButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { TutorialButton } from '@ui/buttons/TutorialButton';
import { BlockingOverlay } from '@ui/dialogs/BlockingOverlay';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { Row } from '@ui/layout/Row';
import { Surface } from '@ui/layout/Surface';
import { Text } from '@ui/text/Text';
import { useState } from 'react';

interface AssociatedSceneSelectorDialogProps {
  project: Project;
  title: string;
  /**
   * Each text is a paragraph of its own and also its React key, so no two may be equal.
   */
  helpTexts: string[];
  /** The scene that is chosen at first. */
  layoutName: string | null;
  /**
   * Receives only the name of a scene that was in the project at the last render. The dialog
   * doesn't close itself after this call, so the owner has to do it.
   */
  onChoose(choice: { layoutName: string }): void;
  /**
   * Called by the Cancel button and by the dialog's own request to close, without any choice being
   * reported.
   */
  onClose(): void;
}

/**
 * Keeps the selection to itself until it is confirmed: the radio buttons only change local state,
 * and `choose` hands the result to the owner.
 */
export function AssociatedSceneSelectorDialog(props: AssociatedSceneSelectorDialogProps) {
  const { project, onClose } = props;
  // The prop counts only at the first render; changing it later doesn't move the selection. Null
  // becomes a string so that the radio group is controlled from the start.
  const [layoutName, setLayoutName] = useState(props.layoutName ?? '');
  // Read again at each render, in the order of the project, so the list follows scenes that were
  // added or renamed since the last one.
  const names = Array.from({ length: project.getLayoutsCount() }, (_, index) =>
    project.getLayoutAt(index).getName(),
  );
  // The initial name may belong to a scene that no longer exists. Then no radio button is
  // selected, and the user has to pick one before the choice can be confirmed.
  const isChosen = names.includes(layoutName);
  // Checks again although the button is disabled, because the dialog also gets this function as
  // `onApply`, and the disabled state belongs to the button alone.
  const choose = () => {
    if (isChosen) props.onChoose({ layoutName });
  };
  return (
    <Dialog
      open
      title={props.title}
      maxWidth="sm"
      onRequestClose={onClose}
      onApply={choose}
      actions={[
        <FlatButton key="cancel" label={t('Cancel')} onClick={onClose} />,
        <DialogPrimaryButton
          key="choose"
          label={t('Choose')}
          primary
          disabled={!isChosen}
          onClick={choose}
        />,
      ]}
    >
      {props.helpTexts.map((text) => (
        <Text key={text} color="secondary">
          {text}
        </Text>
      ))}
      <Text>{t('Choose the associated scene:')}</Text>
      <RadioGroup
        aria-label={t('Associated scene')}
        name="associated-layout"
        value={layoutName}
        onChange={(_event, value) => setLayoutName(value)}
      >
        {names.map((name) => (
          <FormControlLabel
            key={name}
            value={name}
            label={name}
            control={<Radio color="secondary" size="small" />}
          />
        ))}
      </RadioGroup>
    </Dialog>
  );
}

/** Fills the tab until a scene is associated. */
export const ChooseScenePlaceholder = ({ message, onChoose }: { message: string; onChoose(): void }) => (
  <Surface background="dark" square style={{ position: 'relative', flex: 1 }}>
    <BlockingOverlay>
      <Text align="center">{message}</Text>
      <Row justifyContent="center">
        <RaisedButton primary label={t('Choose the scene')} onClick={onChoose} />
      </Row>
      <Row noMargin>
        <TutorialButton
          tutorialId="Intermediate-externals"
          label={t('Watch tutorial')}
          renderIfNotFound={<HelpButton helpPagePath="/interface/events-editor/external-events" />}
        />
      </Row>
    </BlockingOverlay>
  </Surface>
);
