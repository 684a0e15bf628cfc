/*
 * Shows the lessons that play inside the editor, with the user's progress in each. GuidedLessons
 * offers independent short lessons under a total, while FlingGameTutorialParts shows the chapters
 * of one tutorial, each unlocked by the one before. Both read the progress through
 * useReadProgress, start a lesson through onSelectInAppTutorial, and disable their lesson cards
 * while a tutorial is running. WithLessons wraps the cards of both in the catalogue of tutorials,
 * with an error text for a failed download.
 */
import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { CatalogueContent } from '@editor/services/CatalogueContent';
import { inAppTutorials, inAppTutorialsStore } from '@editor/tutorials/inAppTutorials';
import { getTutorialProgress, tutorialPreferences } from '@editor/tutorials/preferences';
import { useProjectFiles } from '@editor/workbench/useProjectFiles';
import { useOnlineStatus } from '@foundation/hooks/useOnlineStatus';
import { msg, t } from '@foundation/i18n';
import { usePreference, usePreferences } from '@foundation/preferences/usePreference';
import { useStoreValue } from '@foundation/Store';
import { CardGrid } from '@ui/cards/CardGrid';
import { Carousel } from '@ui/cards/Carousel';
import { getColumnsFromWindowSize } from '@ui/cards/cardColumns';
import { CompletionProgressBar } from '@ui/status/CompletionProgressBar';
import { Text } from '@ui/text/Text';
import { useWindowSize } from '@ui/window/useWindowSize';
import { Trophy } from 'lucide-react';
import type { ReactNode } from 'react';
import { GuidedLessonCard } from './GuidedLessonCard';
import { flingGameParts, flingGameTutorialId, guidedLessons, suggestedLessonIds } from './guidedLessons';

/** How much of each chapter of a lesson the user has done. */
function useReadProgress(): (tutorialId: string) => number[] {
  const preferences = usePreferences();
  // Each chapter that is done renders the cards again.
  usePreference(tutorialPreferences.inAppTutorialsProgress);
  const userId = useAuthenticatedUser(({ session }) => session?.userId);
  // One number per chapter, in percent. A lesson that was never begun gives an empty array, so
  // callers have to expect missing entries.
  return (tutorialId) => getTutorialProgress(preferences, { tutorialId, userId })?.progress ?? [];
}

const WithLessons = ({ children }: { children: ReactNode }) => (
  <CatalogueContent
    catalogue={inAppTutorials}
    errorText={`${t('An error occurred when downloading the tutorials.')} ${t('Please check your internet connection or try again later.')}`}
  >
    {() => children}
  </CatalogueContent>
);

/** Lessons of a few minutes, which play over the editor. */
export function GuidedLessons({ isCarousel }: { isCarousel?: boolean }) {
  const { onSelectInAppTutorial } = useProjectFiles();
  const readProgress = useReadProgress();
  const isOnline = useOnlineStatus();
  const isRunning = useStoreValue(inAppTutorialsStore, (state) => state.running !== null);
  const columns = getColumnsFromWindowSize(useWindowSize());
  // Takes only the first entry, as a guided lesson is treated as a single chapter.
  const getProgress = (id: string) => readProgress(id)[0] ?? 0;
  // Counts over all guided lessons, including those without a card here, so the total is the same
  // in the carousel and on the full page.
  const doneCount = guidedLessons.filter(({ id }) => getProgress(id) === 100).length;
  // With 3 of 8 lessons done, 37.5 is rounded to 38. A lesson that is half done adds nothing.
  const completion = Math.round((doneCount / guidedLessons.length) * 100);

  // The carousel is cut to three screens of cards: with 4 columns, the first 12 suggested ids.
  const shownIds = isCarousel ? suggestedLessonIds.slice(0, 3 * columns) : suggestedLessonIds;
  // The suggested ids decide which lessons appear, but the cards keep the order of guidedLessons.
  const cards = guidedLessons
    .filter(({ id }) => shownIds.includes(id))
    .map((lesson) => (
      <GuidedLessonCard
        key={lesson.id}
        lesson={lesson}
        progress={getProgress(lesson.id)}
        disabled={isRunning || !isOnline}
        onClick={() => onSelectInAppTutorial(lesson.id)}
      />
    ));
  return (
    <WithLessons>
      <div style={{ display: 'flex', alignItems: 'center', gap: 8, maxWidth: 320, marginBottom: 10 }}>
        {completion === 100 ? (
          <Trophy size={20} aria-label="100%" />
        ) : (
          <Text noMargin>{`${completion}%`}</Text>
        )}
        <CompletionProgressBar value={completion} />
      </div>
      {isCarousel ? <Carousel>{cards}</Carousel> : <CardGrid>{cards}</CardGrid>}
    </WithLessons>
  );
}

/** A longer lesson, whose chapters follow one another. */
export function FlingGameTutorialParts() {
  const { onSelectInAppTutorial } = useProjectFiles();
  // The entries have to be in the order of flingGameParts, since a part's index is used to look up
  // its progress.
  const progress = useReadProgress()(flingGameTutorialId);
  const isRunning = useStoreValue(inAppTutorialsStore, (state) => state.running !== null);
  const { isMobile, isLandscape } = useWindowSize();
  // A part without an entry gives undefined here and so counts as not done.
  const isDone = (part: number) => progress[part] === 100;
  // Every part starts the same tutorial; the part that was clicked isn't passed on.
  const start = () => onSelectInAppTutorial(flingGameTutorialId);
  // The third part lends its picture to the final card. With fewer than three parts there would be
  // none, and the grid would stay even when all are done.
  const [, , lastPart] = flingGameParts;
  // With progress [100, 40], the first part is disabled as finished, the second is open at 40%,
  // and the third is locked because the second isn't at 100. Once all are done, a single card
  // replaces the grid; its progress of 0 and missing duration keep LessonState empty, and a click
  // starts the tutorial again.
  return (
    <WithLessons>
      {lastPart && flingGameParts.every((_, part) => isDone(part)) ? (
        <GuidedLessonCard
          size="banner"
          lesson={{
            title: msg("Congratulations! You've finished this tutorial!"),
            description: msg(
              'Find your finished game on the “Build” section. Or restart the tutorial by clicking on the card.',
            ),
            shortDescription: msg('Your game is in the “Build” section or you can restart the tutorial.'),
            Illustration: lastPart.Illustration,
          }}
          progress={0}
          onClick={start}
        />
      ) : (
        <CardGrid columns={isMobile && !isLandscape ? 2 : 3}>
          {flingGameParts.map((lesson, part) => (
            <GuidedLessonCard
              key={lesson.id}
              lesson={lesson}
              progress={progress[part] ?? 0}
              isLocked={part > 0 && !isDone(part - 1)}
              disabled={isRunning || isDone(part)}
              onClick={start}
            />
          ))}
        </CardGrid>
      )}
    </WithLessons>
  );
}
