/*
 * Turns the data of a course into what is shown or reported about it: names, colours and a price.
 * Texts for the user follow the current language of i18n, while getLevelColor and
 * getReportedCourse ask for the English text, so that their results don't change with that
 * language. Specializations are looked up by id in a fixed table, and unknown ids get a label made
 * from the id.
 */
import type { Course } from '@editor/services/learning';
import type { ProductListingData } from '@editor/services/shop';
import { defaultUsageType, findPrice } from '@editor/stores/products/productPrices';
import { i18n, type MessageDescriptor, msg } from '@foundation/i18n';
import { selectLocalizedText } from '@foundation/text/selectLocalizedText';
import { levels } from './levels';

interface Specialization {
  label: string;
  color: string;
}

const specializations: Record<string, { label: MessageDescriptor; color: string }> = {
  'game-development': { label: msg('Game Development'), color: '#5CB0FF' },
  'interaction-design': { label: msg('Interaction Design'), color: '#CAC84E' },
  marketing: { label: msg('Marketing'), color: '#FD3AE6' },
  'game-design': { label: msg('Game Design'), color: '#F28E2B' },
  'programming-scripting': { label: msg('Programming & Scripting'), color: '#59A14F' },
  'art-animation': { label: msg('Art & Animation'), color: '#B07AA1' },
  'audio-sound': { label: msg('Audio & Sound'), color: '#E15759' },
  'production-management': { label: msg('Production & Project Management'), color: '#9C755F' },
  'liveops-analytics': { label: msg('Live Ops & Analytics'), color: '#76B7B2' },
  'narrative-writing': { label: msg('Narrative & Writing'), color: '#79706E' },
};

/** What a course is about. An id that this version doesn't know is shown as it reads. */
export function getSpecializationConfig(id: string): Specialization {
  // Object.hasOwn keeps an id such as 'constructor' from finding what every object inherits.
  const known = Object.hasOwn(specializations, id) ? specializations[id] : undefined;
  // Translated at each call and not when the module loads, so that the label follows the current
  // language.
  if (known) return { label: i18n._(known.label), color: known.color };
  // 'data-science' becomes 'Data Science': hyphens turn into spaces first, because the pattern
  // finds a word by its start or the space before it.
  const label = id.replaceAll('-', ' ').replace(/(^| )\w/g, (start) => start.toUpperCase());
  return { label, color: '#4F28CD' };
}

/** For whoever adds a course. */
export function warnOfUnknownSpecializations(courses: readonly Course[]): void {
  // The set gives one warning for each id, however many courses share it.
  for (const id of new Set(courses.map(({ specializationId }) => specializationId)))
    if (!Object.hasOwn(specializations, id))
      console.warn(`No label found for specializationId "${id}". Using default label.`);
}

export function getLevelColor({ levelByLocale }: Course): string {
  const level = selectLocalizedText({ locale: 'en' }, levelByLocale).toLowerCase();
  // Tested first, so a text that names both advanced and intermediate gets the advanced colour.
  // One that names neither gets the beginner colour.
  if (level.includes('advanced')) return levels.advanced.color;
  return (level.includes('intermediate') ? levels.intermediate : levels.beginner).color;
}

export const getCourseTitle = ({ titleByLocale }: Course): string => selectLocalizedText(i18n, titleByLocale);

/** What usage reports call a course, whatever the language of the user. */
export const getReportedCourse = ({ id, titleByLocale }: Course) => ({
  courseId: id,
  courseName: selectLocalizedText({ locale: 'en' }, titleByLocale),
});

export const findCreditPrice = ({ creditPrices }: ProductListingData) =>
  findPrice(creditPrices, defaultUsageType);
