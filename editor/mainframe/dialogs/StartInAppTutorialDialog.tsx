/*
 * Introduces a guided lesson and starts it in one of three ways: from the start, resumed, or
 * started over. The choice follows from the saved progress, which also determines the title, the
 * text and the buttons. The lesson itself is looked up in a catalogue that may still be loading,
 * may have failed to load or may no longer contain it, and it can't be started until it has been
 * found. While a start is under way, the buttons are disabled.
 */
import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { useCatalogue } from '@editor/services/Catalogue';
import { Mascot } from '@editor/tutorials/display/Mascot';
import { inAppTutorials } from '@editor/tutorials/inAppTutorials';
import { getTutorialProgress } from '@editor/tutorials/preferences';
import { i18n, t } from '@foundation/i18n';
import { usePreferences } from '@foundation/preferences/usePreference';
import { useStoreValue } from '@foundation/Store';
import { selectLocalizedText } from '@foundation/text/selectLocalizedText';
import { FlatButton } from '@ui/buttons/FlatButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { Dialog } from '@ui/dialogs/Dialog';
import { LoadedContent } from '@ui/status/LoadedContent';
import { Text } from '@ui/text/Text';
import { useState } from 'react';
import { startInAppTutorial } from '../project/startInAppTutorial';
import { useMainFrame } from '../state/MainFrameContext';

interface StartInAppTutorialDialogProps {
  tutorialId: string;
  onClose(): void;
}

/** Says what a lesson teaches. A lesson with chapters can be continued, too. */
export function StartInAppTutorialDialog({ tutorialId, onClose }: StartInAppTutorialDialogProps) {
  const { frame } = useMainFrame();
  const preferences = usePreferences();
  // Undefined without a session. Progress is looked up by lesson and user, so it can differ after
  // a login.
  const userId = useAuthenticatedUser(({ session }) => session?.userId);
  const headers = useCatalogue(inAppTutorials);
  const error = useStoreValue(inAppTutorials.store, (state) => state.error);
  const [isStarting, setIsStarting] = useState(false);

  const header = headers?.find(({ id }) => id === tutorialId);
  // A mini tutorial has no chapters to continue, so it is treated as new each time. Until the
  // catalogue has loaded, header is undefined and progress is looked up anyway, as this needs only
  // the id; the title can then already welcome someone back.
  const progress = header?.isMiniTutorial
    ? undefined
    : getTutorialProgress(preferences, { tutorialId, userId });
  // Chapters are held as percentages. With 100 and 100 the lesson is complete, with 100 and 40 it
  // can be resumed. Without progress it counts as not complete, which is why the presence of
  // progress is checked first.
  const isComplete = !!progress && progress.progress.every((chapter) => chapter === 100);
  // The scenario's type is taken from the third parameter of startInAppTutorial, so the two can't
  // drift apart.
  const start = async (scenario: Parameters<typeof startInAppTutorial>[2]) => {
    // The dialog's onApply calls this without regard to the disabled buttons, so the same
    // conditions are checked again here.
    if (!header || isStarting) return;
    setIsStarting(true);
    await startInAppTutorial(frame, tutorialId, scenario);
    setIsStarting(false);
  };
  // The main action. Completion has to be tested before progress, since a complete lesson has
  // progress too and would otherwise be resumed at its end.
  const goOn = () => void start(isComplete ? 'startOver' : progress ? 'resume' : 'start');
  // Follows the same order of cases as goOn. A lesson without progress shows its own title, in the
  // language of the editor.
  const getTitle = () => {
    if (isComplete) return t('Restart the Tutorial');
    return progress ? t('Welcome back!') : selectLocalizedText(i18n, header?.titleByLocale);
  };

  // Starting over is offered separately only for an unfinished lesson: for a complete one the main
  // button already does this, and for a new one there is nothing to discard. Back stays the way
  // out, because the dialog can't be dismissed otherwise.
  return (
    <Dialog
      open
      id="start-in-app-tutorial-dialog"
      maxWidth="xs"
      title={getTitle()}
      cannotBeDismissed
      onApply={goOn}
      secondaryActions={
        progress && !isComplete
          ? [
              <FlatButton
                key="restart"
                label={t('Restart tutorial')}
                disabled={isStarting}
                onClick={() => start('startOver')}
              />,
            ]
          : undefined
      }
      actions={[
        <FlatButton key="back" label={t('Back')} disabled={isStarting} onClick={onClose} />,
        <RaisedButton
          key="start"
          primary
          label={isComplete ? t('Restart') : t("Let's go")}
          disabled={isStarting || !header}
          onClick={goOn}
        />,
      ]}
    >
      <div style={{ textAlign: 'center' }}>
        <Mascot size={48} />
      </div>
      <LoadedContent
        value={headers}
        error={error}
        errorText={t('An error occurred when downloading the tutorials.')}
        onRetry={() => void inAppTutorials.reload()}
      >
        {() => {
          // The catalogue is there at this point, so a missing header means that the id isn't in
          // it. The main button is disabled in that case and only Back remains useful.
          if (!header) return <Text>{t('This tutorial does not exist any more.')}</Text>;
          if (isComplete)
            return (
              <>
                <Text>{t("You're about to restart this multichapter guided lesson.")}</Text>
                <Text>{t('Varnoth will save your progress, so you can take a break if you need.')}</Text>
              </>
            );
          // Only unfinished lessons get here, as complete ones have returned above. What follows
          // is for lessons without progress, including every mini tutorial.
          if (progress) return <Text>{t("Let's finish your game, shall we?")}</Text>;
          return (
            <>
              <Text>{t('In this tutorial you will learn:')}</Text>
              <ul>
                {header.bulletPointsByLocale.map((point) => {
                  const text = selectLocalizedText(i18n, point);
                  return (
                    <Text key={text} displayAsListItem>
                      {text}
                    </Text>
                  );
                })}
              </ul>
              {!header.isMiniTutorial && (
                <Text>
                  {t(
                    'This is a multichapter tutorial. Varnoth will save your progress so you can take a break when you need it.',
                  )}
                </Text>
              )}
            </>
          );
        }}
      </LoadedContent>
    </Dialog>
  );
}
