/*
 * Turns the tutorials that the services deliver into what the Learn pages show: titles and chips
 * for the categories, a short selection, cards, curriculum sections and ordinals. Category texts
 * are kept as message descriptors and translated only when a card is built, so they follow the
 * language of that moment. Texts of the tutorials themselves come by locale, and a card falls back
 * to the plain title, description or link when the localized one is empty.
 */
import type { Tutorial, TutorialCategory } from '@editor/services/learning';
import { i18n, type MessageDescriptor, msg } from '@foundation/i18n';
import { formatDurationInSeconds } from '@foundation/text/formatDurationInSeconds';
import { selectLocalizedText } from '@foundation/text/selectLocalizedText';
import { EditorWindow } from '@foundation/window/EditorWindow';
import type { ThumbnailCardItem } from '@ui/cards/ThumbnailCard';
import { levels } from './levels';

interface CategoryTexts {
  title: MessageDescriptor;
  description?: MessageDescriptor;
  chip?: { label: MessageDescriptor; color: string };
}

const { beginner, intermediate, advanced } = levels;

/** In the order in which the page of all tutorials shows them. */
export const tutorialCategoryTexts: Record<TutorialCategory, CategoryTexts> = {
  'official-beginner': {
    title: msg('Beginner course'),
    description: msg('Learn the fundamental principles of Varnoth'),
    chip: beginner,
  },
  'official-intermediate': {
    title: msg('Intermediate course'),
    description: msg('Learn all the game-building mechanics of Varnoth'),
    chip: intermediate,
  },
  'official-advanced': {
    title: msg('Advanced course'),
    description: msg('The icing on the cake'),
    chip: advanced,
  },
  'education-curriculum': { title: msg('Education curriculum and resources') },
  'full-game': {
    title: msg('Make an entire game'),
    description: msg('Make complete games step by step'),
    chip: intermediate,
  },
  'game-mechanic': {
    title: msg('Specific game mechanics'),
    description: msg('Find how to implement the most common game mechanics and more'),
    chip: intermediate,
  },
};

/** A few of each level. */
export const getSomeTutorials = (tutorials: readonly Tutorial[]): Tutorial[] =>
  (['official-beginner', 'official-intermediate', 'official-advanced'] as const).flatMap((wanted) =>
    tutorials.filter(({ category }) => category === wanted).slice(0, 2),
  );

export function tutorialToThumbnailCardItem(
  tutorial: Tutorial,
  onSelectPrivateTutorial: (tutorial: Tutorial) => void,
): ThumbnailCardItem {
  const { id, category, duration, isPrivateTutorial, link, linkByLocale } = tutorial;
  // The optional access covers a category that the table lacks at run time: its card has no chip
  // instead of throwing.
  const chip = tutorialCategoryTexts[category]?.chip;
  return {
    id,
    title: selectLocalizedText(i18n, tutorial.titleByLocale) || tutorial.title,
    description: selectLocalizedText(i18n, tutorial.descriptionByLocale) || tutorial.description,
    imageUrl: selectLocalizedText(i18n, tutorial.thumbnailUrlByLocale),
    overlayText: duration ? formatDurationInSeconds(duration) : '📘',
    chipText: chip && i18n._(chip.label),
    chipColor: chip?.color,
    // The choice is made at the click: a private tutorial is handed to the caller and its link is
    // not opened here, while others open in the language that is current by then.
    onClick: () =>
      isPrivateTutorial
        ? onSelectPrivateTutorial(tutorial)
        : EditorWindow.openExternalURL(selectLocalizedText(i18n, linkByLocale) || link),
  };
}

interface CurriculumSection {
  title: string;
  lessons: Tutorial[];
}

/** The lessons of a curriculum, in the sections that follow one another. */
export function getCurriculumSections(tutorials: readonly Tutorial[]): CurriculumSection[] {
  const sections: CurriculumSection[] = [];
  for (const lesson of tutorials) {
    if (!lesson.sectionByLocale) continue;
    const title = selectLocalizedText(i18n, lesson.sectionByLocale);
    // Only the section before is compared, by its title in the current language, so the order of
    // the input matters: lessons titled A, A, B, A give three sections, with A twice. For the
    // first lesson there is no last section, so one is pushed, which is why the next line can rely
    // on one being there.
    if (sections.at(-1)?.title !== title) sections.push({ title, lessons: [] });
    sections.at(-1)!.lessons.push(lesson);
  }
  return sections;
}

/** For the first ten of something. */
const ordinalLabels: readonly MessageDescriptor[] = [
  msg('1st'),
  msg('2nd'),
  msg('3rd'),
  msg('4th'),
  msg('5th'),
  msg('6th'),
  msg('7th'),
  msg('8th'),
  msg('9th'),
  msg('10th'),
];

/**
 * Counts from zero: 0 gives the label '1st' and 9 gives '10th'. From 10 on the result is an empty
 * string, so callers need a text that works without it.
 */
export const getOrdinal = (index: number): string => {
  const label = ordinalLabels[index];
  return label ? i18n._(label) : '';
};
