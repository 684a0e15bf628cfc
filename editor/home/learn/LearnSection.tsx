/*
 * Chooses which page of the learn section to show and builds the main page and the one for in-app
 * tutorials. The place, a category and a course id, lives in the store of useLearnNavigation, so
 * buttons anywhere in the section change page by calling select, and LearnSection renders again
 * from the store. Arguments of a link are first copied into that store and then removed from the
 * route. An open course takes precedence over the category, and without either the main page
 * appears.
 */
import { AskAiFormsContext } from '@editor/storage/AskAiFormsContext';
import { bundledTemplates } from '@editor/storage/bundledTemplates';
import { UrgentAnnouncements } from '@editor/stores/announcements/UrgentAnnouncements';
import { BundlePreviewBanner } from '@editor/stores/bundles/BundlePreviewBanner';
import { loadInAppTutorialFromLocalFile } from '@editor/tutorials/loadInAppTutorialFromLocalFile';
import { tutorialPreferences } from '@editor/tutorials/preferences';
import { RouterContext, useSectionArguments } from '@editor/workbench/RouterContext';
import { useNavigation } from '@editor/workbench/useNavigation';
import { useProjectFiles } from '@editor/workbench/useProjectFiles';
import { Trans, t } from '@foundation/i18n';
import { isDesktop } from '@foundation/optionalRequire';
import { ProductConfig } from '@foundation/ProductConfig';
import { usePreference } from '@foundation/preferences/usePreference';
import { useStoreValue } from '@foundation/Store';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { FlatButton } from '@ui/buttons/FlatButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { CardGrid } from '@ui/cards/CardGrid';
import { CardWidget } from '@ui/layout/CardWidget';
import { SectionContainer, SectionRow } from '@ui/layout/SectionContainer';
import { Surface } from '@ui/layout/Surface';
import { Link } from '@ui/text/Link';
import { Text } from '@ui/text/Text';
import { useWindowSize } from '@ui/window/useWindowSize';
import { useContext, useEffect } from 'react';
import { ExampleCards } from '../create/ExampleCards';
import { StarterTemplateCard } from '../create/StarterTemplateCard';
import { CoursePage } from './CoursePage';
import { CourseCards, CoursesPage, WithCourses } from './CoursesPage';
import { FlingGameTutorialParts, GuidedLessons } from './GuidedLessons';
import { type LearnSectionCategory, useLearnNavigation } from './learnNavigation';
import { RowTitle, TutorialCategoryPage, TutorialCategoryRow, TutorialsPage } from './TutorialPages';
import { tutorialCategoryTexts } from './tutorialCategories';

/**
 * Guards the type of a name that comes from a link and can be any text. The keys of
 * tutorialCategoryTexts are included, so a category added there can be linked without a change
 * here.
 */
const isCategory = (name: string | undefined): name is LearnSectionCategory =>
  ['all-tutorials', 'in-app-tutorials', 'all-courses', ...Object.keys(tutorialCategoryTexts)].includes(
    name ?? '',
  );

/** Lessons, tutorials and courses. A link can name a course with "course-id", or a page with "learn-category". */
export function LearnSection() {
  const { store, select } = useLearnNavigation();
  const { category, courseId } = useStoreValue(store, (place) => place);
  const { 'course-id': linkedCourseId, 'learn-category': linkedCategory } = useSectionArguments();
  const { removeRouteArguments } = useContext(RouterContext);
  // Moves the link into the store once. Removing the arguments changes the dependencies, so the
  // effect runs again and stops at its first check; if they stayed, a later mount of the section
  // would bring the user back to the linked page.
  useEffect(() => {
    if (!linkedCourseId && !linkedCategory) return;
    // A link with just a category sets courseId to null, as an open course would otherwise hide
    // the linked page. With an unknown category, the key is left out altogether instead of being
    // passed as undefined.
    select({
      courseId: linkedCourseId ?? null,
      ...(isCategory(linkedCategory) && { category: linkedCategory }),
    });
    removeRouteArguments(['course-id', 'learn-category']);
  }, [linkedCourseId, linkedCategory, select, removeRouteArguments]);

  // Checked before the category, so a course can be opened from any page of the section.
  if (courseId) {
    // Names only the course, not a category, as leaving is about the course alone.
    const leave = () => select({ courseId: null });
    return (
      <WithCourses onBack={leave}>
        {(courses) => {
          // The list comes from WithCourses, which drops locked courses while sales are hidden. A
          // link to such a course therefore ends at the message below, just like an id that
          // doesn't exist.
          const course = courses.find(({ id }) => id === courseId);
          // The key gives each course a fresh CoursePage, so no state carries over when the id
          // changes while a course is open.
          return course ? (
            <CoursePage key={course.id} course={course} onBack={leave} />
          ) : (
            <SectionContainer backAction={leave}>
              <Text>{t('This course does not exist any more.')}</Text>
            </SectionContainer>
          );
        }}
      </WithCourses>
    );
  }
  // Null is the main page; the back buttons of CoursesPage and InAppTutorialsPage select it to
  // return here.
  if (!category) return <LearnMainPage />;
  if (category === 'all-courses') return <CoursesPage />;
  if (category === 'in-app-tutorials') return <InAppTutorialsPage />;
  // The three names with pages of their own are handled by now, so what remains is a key of
  // tutorialCategoryTexts.
  return category === 'all-tutorials' ? <TutorialsPage /> : <TutorialCategoryPage category={category} />;
}

/**
 * The course part fills the header of the container, so its "See all" button is the title's
 * adornment, while the in-app tutorials below have theirs in a RowTitle. Both buttons only select
 * a category, and LearnSection then swaps the page.
 */
function LearnMainPage() {
  const { select } = useLearnNavigation();
  return (
    <SectionContainer
      notices={<UrgentAnnouncements />}
      chipText={t('Start for free')}
      title={t('Official Game Dev courses')}
      titleAdornment={<FlatButton label={t('See all')} onClick={() => select({ category: 'all-courses' })} />}
      subtitle={<CoursesIntroduction />}
    >
      <SectionRow>
        <WithCourses>{(courses) => <CourseCards isCarousel list={courses} />}</WithCourses>
      </SectionRow>
      <SectionRow>
        <RowTitle
          title={t('Free in-app tutorials')}
          onShowAll={() => select({ category: 'in-app-tutorials' })}
        />
        <GuidedLessons isCarousel />
      </SectionRow>
      <BundlePreviewBanner category="starter" />
      <TutorialCategoryRow category="all-tutorials" />
      <ReadyMadeGames />
      <TutorialCategoryRow category="full-game" />
      <HelpTiles />
    </SectionContainer>
  );
}

function CoursesIntroduction() {
  const { industryArticleUrl: url } = ProductConfig;
  // Trans puts the element at index 0 around the words between <0> and </0>, which is why the link
  // has no text of its own. Without an address, a plain span takes its place, so the sentence
  // stays whole and just isn't clickable. The keys are there because the element sits in an array.
  const link = url ? (
    <Link key={0} href={url} onClick={() => EditorWindow.openExternalURL(url)}>
      {null}
    </Link>
  ) : (
    <span key={0} />
  );
  return (
    <Text noMargin>
      <Trans
        id="Break into the <0>booming industry</0> of casual gaming. Sharpen your skills and become a professional. Start for free:"
        components={[link]}
      />
    </Text>
  );
}

/**
 * Unlike the other rows, "show all" leads to no page of this section but opens the dialog for a
 * new project.
 */
function ReadyMadeGames() {
  const { onOpenNewProjectSetupDialog } = useProjectFiles();
  return (
    <SectionRow>
      <RowTitle title={t('Learn by dissecting ready-made games')} onShowAll={onOpenNewProjectSetupDialog} />
      <CardGrid>
        {bundledTemplates.map((template) => (
          <StarterTemplateCard key={template.slug} template={template} />
        ))}
        <ExampleCards />
      </CardGrid>
    </SectionRow>
  );
}

/** Shows only the pages of which the build knows the address. */
function HelpTiles() {
  const { onOpenAskAi } = useNavigation();
  // This is a hook, though it comes out of a context value, so it has to run on each render,
  // before the early return below.
  const canAskAi = useContext(AskAiFormsContext).useCanAskAi();
  const { isMobile, isMediumScreen } = useWindowSize();
  const { docsUrl, communityUrls } = ProductConfig;
  // These need an address and are left out on phones. On medium screens, the shorter labels leave
  // room for the title in the same row.
  const submissions = [
    {
      label: isMediumScreen ? t('Submit an example') : t('Submit your project as an example'),
      url: communityUrls.exampleSubmission,
    },
    {
      label: isMediumScreen ? t('Submit a tutorial') : t('Submit a tutorial translated in your language'),
      url: communityUrls.tutorialSubmission,
    },
  ].filter(({ url }) => url && !isMobile);
  const tiles = [
    { title: t('Documentation'), text: t('Find the complete documentation on everything'), url: docsUrl },
    { title: t('Forums'), text: t('Ask your questions to the community'), url: communityUrls.forum },
    { title: t('Discord'), text: t('Join the discussion'), url: communityUrls.discord },
  ].filter(({ url }) => url);
  // Keeps the title from standing above nothing. On a phone, where submissions is always empty,
  // one tile or the AI card is enough to keep the row.
  if (tiles.length === 0 && submissions.length === 0 && !canAskAi) return null;
  return (
    <SectionRow>
      <div style={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: 8 }}>
        <Text size="section-title" style={{ flex: 1 }}>
          {t('Want to know more?')}
        </Text>
        {submissions.map(({ label, url }) => (
          <RaisedButton key={label} primary label={label} onClick={() => EditorWindow.openExternalURL(url)} />
        ))}
      </div>
      <CardGrid>
        {canAskAi && (
          <Surface background="light" style={{ padding: 16, borderRadius: 8 }}>
            <Text size="block-title">{t('Blocked on Varnoth?')}</Text>
            <RaisedButton color="success" label={t('Ask the AI')} onClick={() => onOpenAskAi()} />
          </Surface>
        )}
        {tiles.map(({ title, text, url }) => (
          <CardWidget key={title} size="large" onClick={() => EditorWindow.openExternalURL(url)}>
            <div style={{ padding: 16 }}>
              <Text size="block-title" noMargin>
                {title}
              </Text>
              <Text color="secondary" noMargin>
                {text}
              </Text>
            </div>
          </CardWidget>
        ))}
      </CardGrid>
    </SectionRow>
  );
}

function InAppTutorialsPage() {
  const { select } = useLearnNavigation();
  // The preference comes first because it is read with a hook: behind "isDesktop &&", the call
  // would be skipped wherever isDesktop is false. Both have to hold for the button that loads a
  // lesson from a local file.
  const canLoadLessons = usePreference(tutorialPreferences.showInAppTutorialDeveloperMode) && isDesktop;
  return (
    <SectionContainer
      title={t('In-app Tutorials')}
      titleAdornment={
        canLoadLessons && (
          <FlatButton label={t('Load local lesson')} onClick={() => loadInAppTutorialFromLocalFile()} />
        )
      }
      backAction={() => select({ category: null })}
    >
      <SectionRow>
        <GuidedLessons />
      </SectionRow>
      <SectionRow>
        <Text size="section-title">{t('Create and Publish a Fling game')}</Text>
        <Text>{t('3-part tutorial to creating and publishing a game from scratch.')}</Text>
        <FlingGameTutorialParts />
      </SectionRow>
    </SectionContainer>
  );
}
