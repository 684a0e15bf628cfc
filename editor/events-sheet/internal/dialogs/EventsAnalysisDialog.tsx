/*
 * Shows the result of an events analysis as three paragraphs of text: the objects or groups that
 * the events name, all objects that they may use, and the behaviors listed per object or group. It
 * only reads the result, and Close is its single action.
 */
import { t } from '@foundation/i18n';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { Text } from '@ui/text/Text';
import type { EventsAnalysisResult } from '../model/SheetState';

export function EventsAnalysisDialog({ result, onClose }: { result: EventsAnalysisResult; onClose(): void }) {
  // Each entry becomes one sentence: 'Player' with ['Jump', 'Dash'] gives "Behaviors of Player:
  // Jump, Dash ;". They are joined after the heading further down.
  const behaviors = Array.from(result.objectOrGroupBehaviorNames, ([objectOrGroupName, names]) =>
    t('Behaviors of {objectOrGroupName}: {0} ;', { objectOrGroupName, 0: names.join(', ') }),
  );
  return (
    <Dialog
      open
      title={t('Events analysis')}
      maxWidth="sm"
      onRequestClose={onClose}
      actions={[<DialogPrimaryButton key="close" primary label={t('Close')} onClick={onClose} />]}
    >
      <Text>
        {t('Objects or groups being directly referenced in the events: {0}', {
          0: result.objectOrGroupNames.join(', '),
        })}
      </Text>
      <Text>{t('All objects potentially used in events: {0}', { 0: result.objectsNames.join(', ') })}</Text>
      <Text>{[t('All behaviors being directly referenced in the events:'), ...behaviors].join(' ')}</Text>
    </Dialog>
  );
}
