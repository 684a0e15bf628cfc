/** The game templates that ship with the editor. `exampleLibrary.ts` has those of the online services, too. */
import type { Example, ExampleShortHeader } from '@editor/services/asset';
import { ProductConfig } from '@foundation/ProductConfig';
import { getTemplatesBaseUrl } from '@foundation/services/serviceUrls';

/**
 * A template's texts and its place in the templates folder, from which the functions below build
 * headers and URLs.
 */
export interface BundledTemplate {
  /**
   * Names the template's folder and its project file, so it has to match both.
   */
  slug: string;
  name: string;
  shortDescription: string;
  dimension: '2D' | '3D';
  /** The exported game, within the folder of all templates. Empty when there is none to play. */
  playPath: string;
}

/**
 * Derives the path from the slug: "cloud-hopper" is played at
 * "cloud-hopper/game/export/index.html".
 */
const game = (template: Omit<BundledTemplate, 'playPath'>): BundledTemplate => ({
  ...template,
  playPath: `${template.slug}/game/export/index.html`,
});

/**
 * Kept out of `bundledTemplates`, so `listBundledExamples` doesn't return it, though looking it up
 * by slug does find it.
 */
const blankStartingPoint: BundledTemplate = {
  slug: 'blank-2d',
  name: 'Blank 2D Game',
  shortDescription:
    'An empty scene in space, with assets ready to use and a guided look at the parts of the editor.',
  dimension: '2D',
  playPath: '',
};

/**
 * `listBundledExamples` keeps this order.
 */
export const bundledTemplates: readonly BundledTemplate[] = [
  game({
    slug: 'cloud-hopper',
    name: 'Cloud Hopper',
    shortDescription: 'Jump from cloud to cloud, collect the stars and reach the flag.',
    dimension: '2D',
  }),
  game({
    slug: 'meteor-watch',
    name: 'Meteor Watch',
    shortDescription: 'Turn your ship, shoot the meteors and last as long as you can.',
    dimension: '2D',
  }),
  game({
    slug: 'rooftop-robots',
    name: 'Rooftop Robots',
    shortDescription: 'Hold out against waves of robots on a roof high over the city.',
    dimension: '3D',
  }),
  game({
    slug: 'airfield-drift',
    name: 'Airfield Drift',
    shortDescription: 'Drift over an old airfield and find all golden nuts before the time is up.',
    dimension: '3D',
  }),
];

/** The URL of the hosted copy of the game, or of the bundled one if it isn't hosted. */
export const getBundledTemplatePlayUrl = ({ playPath }: BundledTemplate): string =>
  (ProductConfig.gamesPlayBaseUrl || getTemplatesBaseUrl()) + playPath;

/**
 * The slug follows the base URL directly, so that URL has to end with a slash.
 */
export const getBundledTemplatePreviewUrl = (slug: string): string =>
  `${getTemplatesBaseUrl()}${slug}/preview.png`;

/**
 * Gives a template the shape of an example from the online services, with empty values where it
 * has nothing to tell. The prefix makes the id differ from the slug: "bundled-cloud-hopper".
 */
const makeShortHeader = ({
  slug,
  name,
  shortDescription,
  dimension,
}: BundledTemplate): ExampleShortHeader => ({
  id: `bundled-${slug}`,
  slug,
  name,
  shortDescription,
  description: '',
  license: 'MIT',
  tags: [dimension, 'Starting point'],
  authorIds: [],
  previewImageUrls: [getBundledTemplatePreviewUrl(slug)],
  varnothVersion: '',
  codeSizeLevel: 'small',
  difficultyLevel: 'simple',
});

export const listBundledExamples = (): ExampleShortHeader[] => bundledTemplates.map(makeShortHeader);

/**
 * Adds the project's address, worked out from the slug alone: "cloud-hopper" gives
 * "cloud-hopper/cloud-hopper.json" below the templates folder. It doesn't check that the slug is a
 * bundled one, so pass only headers made here.
 */
export const getBundledExample = (shortHeader: ExampleShortHeader): Example => ({
  ...shortHeader,
  projectFileUrl: `${getTemplatesBaseUrl()}${shortHeader.slug}/${shortHeader.slug}.json`,
});

/**
 * Searches the blank project as well as the listed games, and returns null for an unknown slug.
 */
export function getBundledExampleShortHeader(slug: string): ExampleShortHeader | null {
  const template = [blankStartingPoint, ...bundledTemplates].find((candidate) => candidate.slug === slug);
  return template ? makeShortHeader(template) : null;
}

/**
 * Unlike the lookup by slug, this can't return null, so callers need no check.
 */
export const getBlankBundledExampleShortHeader = (): ExampleShortHeader =>
  makeShortHeader(blankStartingPoint);
