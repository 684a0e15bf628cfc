/*
 * Asks whether a new object is to be 2D or 3D and reports the answer as a single flag. Each entry
 * calls onChoose with its own fixed value, and the dialog keeps no state. Closing is left to the
 * caller.
 */
import { t } from '@foundation/i18n';
import { List } from '@ui/lists/List';
import { getObjectIconSrc } from '../functionsList/getEventsFunctionIconSrc';
import { ChoiceDialog, DescribedChoice } from './ChoiceDialog';

interface EventsBasedObjectSelectorDialogProps {
  /**
   * The 2D entry gives false and the 3D entry true, the same value that picks the entry's icon
   * through getObjectIconSrc.
   */
  onChoose(choice: { isRenderedIn3D: boolean }): void;
  onCancel(): void;
}

export const EventsBasedObjectSelectorDialog = ({
  onChoose,
  onCancel,
}: EventsBasedObjectSelectorDialogProps) => (
  <ChoiceDialog
    title={t('Choose a new object')}
    helpPagePath="/behaviors/events-based-objects"
    onCancel={onCancel}
  >
    <List>
      <DescribedChoice
        iconSrc={getObjectIconSrc(false)}
        name={t('2D object')}
        description={t(
          'An object made of sprites, texts and other 2D objects: a button, a health bar, a dialog box.',
        )}
        onChoose={() => onChoose({ isRenderedIn3D: false })}
      />
      <DescribedChoice
        iconSrc={getObjectIconSrc(true)}
        name={t('3D object')}
        description={t(
          'An object made of models, boxes and other 3D objects: a vehicle, a door, a piece of a level.',
        )}
        onChoose={() => onChoose({ isRenderedIn3D: true })}
      />
    </List>
  </ChoiceDialog>
);
