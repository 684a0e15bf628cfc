/*
 * Builds the rows and pages of tutorials from one shared catalogue, publicTutorials. WithTutorials
 * passes the loaded list to a render function, which filters it and hands it on to TutorialCards
 * or, for the curriculum, to CurriculumLessonList. Components move elsewhere by calling select of
 * useLearnNavigation: a category page goes back to 'all-tutorials', and TutorialsPage goes back to
 * no category. A private tutorial isn't a page but a dialog, kept in the state of the component
 * that shows it.
 */
import { CatalogueContent } from '@editor/services/CatalogueContent';
import type { Tutorial, TutorialCategory } from '@editor/services/learning';
import { publicTutorials } from '@editor/tutorials/publicTutorials';
import { i18n, t } from '@foundation/i18n';
import { useStoreValue } from '@foundation/Store';
import { FlatButton } from '@ui/buttons/FlatButton';
import { ThumbnailCardGrid } from '@ui/cards/ThumbnailCard';
import { SectionContainer, SectionRow } from '@ui/layout/SectionContainer';
import { Text } from '@ui/text/Text';
import { type ReactNode, useState } from 'react';
import { CurriculumLessonList } from './CurriculumLessonList';
import { useLearnNavigation } from './learnNavigation';
import { PrivateTutorialViewDialog } from './PrivateTutorialViewDialog';
import { getSomeTutorials, tutorialCategoryTexts, tutorialToThumbnailCardItem } from './tutorialCategories';

/**
 * Keeps the catalogue and its error text in one place, so that rows and pages report a failure in
 * the same words.
 */
function WithTutorials({
  loading,
  children,
}: {
  loading?: ReactNode;
  children: (tutorials: Tutorial[]) => ReactNode;
}) {
  return (
    <CatalogueContent
      catalogue={publicTutorials}
      errorText={t("Can't load the tutorials. Verify your internet connection or retry later.")}
      loading={loading}
    >
      {children}
    </CatalogueContent>
  );
}

/** The cards of tutorials. Private ones open in a dialog. */
function TutorialCards({ tutorials, isRow }: { tutorials: Tutorial[]; isRow?: boolean }) {
  // The tutorial whose dialog is open, or null. Its setter is handed to
  // tutorialToThumbnailCardItem as the callback for each card.
  const [privateTutorial, setPrivateTutorial] = useState<Tutorial | null>(null);
  // Has to stay below useState: hooks must run in the same order on each render, also when the
  // list is empty at first and filled later.
  if (tutorials.length === 0) return <Text color="secondary">{t('There is no tutorial yet.')}</Text>;
  return (
    <>
      <ThumbnailCardGrid
        isRow={isRow}
        items={tutorials.map((tutorial) => tutorialToThumbnailCardItem(tutorial, setPrivateTutorial))}
      />
      {privateTutorial && (
        <PrivateTutorialViewDialog tutorial={privateTutorial} onClose={() => setPrivateTutorial(null)} />
      )}
    </>
  );
}

/** A title with a button that shows everything below it. */
export const RowTitle = ({ title, onShowAll }: { title: string; onShowAll: () => void }) => (
  <div style={{ display: 'flex', alignItems: 'center', gap: 8, marginBottom: 8 }}>
    <Text size="section-title" noMargin style={{ flex: 1 }}>
      {title}
    </Text>
    <FlatButton label={t('See all')} aria-label={`${t('See all')}: ${title}`} onClick={onShowAll} />
  </div>
);

/** One line of tutorials. */
export function TutorialCategoryRow({ category }: { category: TutorialCategory | 'all-tutorials' }) {
  const { select } = useLearnNavigation();
  // The mixed row has no category texts to look up. It takes a fixed title, no description, and
  // the choice of getSomeTutorials in place of a filter by category.
  const isMixed = category === 'all-tutorials';
  const texts = isMixed ? null : tutorialCategoryTexts[category];
  return (
    <SectionRow>
      <RowTitle
        title={texts ? i18n._(texts.title) : t('Public tutorials')}
        onShowAll={() => select({ category })}
      />
      {texts?.description && <Text color="secondary">{i18n._(texts.description)}</Text>}
      <WithTutorials loading={<ThumbnailCardGrid items={null} />}>
        {(tutorials) => (
          <TutorialCards
            isRow
            tutorials={
              isMixed ? getSomeTutorials(tutorials) : tutorials.filter((each) => each.category === category)
            }
          />
        )}
      </WithTutorials>
    </SectionRow>
  );
}

export function TutorialsPage() {
  const { select } = useLearnNavigation();
  // The order of the keys in tutorialCategoryTexts is the order of the rows.
  const categories = Object.keys(tutorialCategoryTexts) as TutorialCategory[];
  // True only for an error without any content: if tutorials are there, the rows stay even when an
  // error is stored beside them.
  const hasFailed = useStoreValue(publicTutorials.store, ({ content, error }) => !content && !!error);
  return (
    <SectionContainer backAction={() => select({ category: null })}>
      {hasFailed ? (
        // Said once, and not in each row.
        <WithTutorials>{() => null}</WithTutorials>
      ) : (
        categories.map((category) => <TutorialCategoryRow key={category} category={category} />)
      )}
    </SectionContainer>
  );
}

export function TutorialCategoryPage({ category }: { category: TutorialCategory }) {
  const { select } = useLearnNavigation();
  // Used for the curriculum alone, whose list reports the chosen tutorial through
  // onSelectTutorial. For other categories TutorialCards keeps a state and a dialog of its own.
  const [lesson, setLesson] = useState<Tutorial | null>(null);
  const { title, description } = tutorialCategoryTexts[category];
  return (
    <SectionContainer
      title={i18n._(title)}
      subtitle={description && i18n._(description)}
      backAction={() => select({ category: 'all-tutorials' })}
    >
      <SectionRow>
        <WithTutorials>
          {(tutorials) => {
            const ofCategory = tutorials.filter((each) => each.category === category);
            return category === 'education-curriculum' ? (
              <CurriculumLessonList
                tutorials={ofCategory}
                onSelectTutorial={setLesson}
                onSelectCourse={(courseId) => select({ courseId })}
              />
            ) : (
              <TutorialCards tutorials={ofCategory} />
            );
          }}
        </WithTutorials>
      </SectionRow>
      {lesson && <PrivateTutorialViewDialog tutorial={lesson} onClose={() => setLesson(null)} />}
    </SectionContainer>
  );
}
