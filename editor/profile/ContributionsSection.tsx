/*
 * Lists the extensions and examples that a user has published, each in a folding panel with its
 * count. Two loaders bring the different answers of the asset service into one common shape, so a
 * single panel component can show both. They run side by side, and the section shows a placeholder
 * until both have ended. A failure of one is kept as a value and shown as a line of text in place
 * of its panel, while the other panel appears as usual.
 */
import { assetApi } from '@editor/services/asset';
import { useLoaded } from '@foundation/hooks/useLoaded';
import { t } from '@foundation/i18n';
import { FoldingSection, FoldingSectionBody, FoldingSectionHeader } from '@ui/layout/FoldingSection';
import { UsageTaggedImage } from '@ui/media/UsageTaggedImage';
import { EmptyMessage } from '@ui/status/EmptyMessage';
import { LoadingPlaceholder } from '@ui/status/LoadingPlaceholder';
import { Text } from '@ui/text/Text';

/**
 * The common shape of both kinds, with just what a row displays.
 */
interface Contribution {
  /**
   * The React key of the row, so it has to be unique within one panel.
   */
  id: string;
  fullName: string;
  /**
   * Without an image the row starts with the text.
   */
  imageUrl: string | undefined;
  shortDescription: string;
}

/** "failed" when it couldn't be loaded. */
type Contributions = Contribution[] | 'failed';

const loadExtensions = async (authorId: string): Promise<Contributions> => {
  // The const assertion keeps 'live' a literal type; as a plain string it could be refused by the
  // typed query.
  const query = { authorId, environment: 'live' } as const;
  const extensions = await assetApi('GET /extension-short-header', { query });
  // Extensions are identified by their name, which becomes the id, while fullName is the text to
  // read.
  return extensions.map(({ name, fullName, previewIconUrl, shortDescription }) => ({
    id: name,
    fullName,
    imageUrl: previewIconUrl,
    shortDescription,
  }));
};

const loadExamples = async (authorId: string): Promise<Contributions> => {
  const examples = await assetApi('GET /example-short-header', { query: { authorId } });
  // Here name is the text to read, as examples have an id of their own. Of several preview images
  // the first is used; a missing or empty list gives undefined.
  return examples.map(({ id, name, previewImageUrls, shortDescription }) => ({
    id,
    fullName: name,
    imageUrl: previewImageUrls?.[0],
    shortDescription,
  }));
};

/**
 * Turns a rejection into the value 'failed'. Promise.all rejects as soon as one of its promises
 * does, so without this one failed request would hide the other list too.
 */
const orFailed = (name: string, load: Promise<Contributions>): Promise<Contributions> =>
  load.catch((error) => {
    // The error ends here, and the section only learns that there was one, so the console is the
    // place to find its cause.
    console.error(`Error while loading ${name}:`, error);
    return 'failed';
  });

/** What the user has given to the community. */
export function ContributionsSection({ userId }: { userId: string }) {
  // Loads again when the section gets another user id.
  const { value: loaded } = useLoaded(async () => {
    // Both requests start at once, so the wait is that of the slower one: 200 ms and 500 ms take
    // about 500 ms, not 700.
    const [extensions, examples] = await Promise.all([
      orFailed('extensions', loadExtensions(userId)),
      orFailed('examples', loadExamples(userId)),
    ]);
    return { extensions, examples };
  }, [userId]);

  return (
    <div>
      <Text size="block-title">{t('Contributions')}</Text>
      {!loaded ? (
        <LoadingPlaceholder style={{ minHeight: 205 }} />
      ) : (
        <>
          {loaded.extensions === 'failed' ? (
            <Text>{t('Error retrieving the extensions')}</Text>
          ) : (
            <ContributionsPanel
              title={t('Extensions ({count})', { count: loaded.extensions.length })}
              emptyText={t("You haven't contributed any extensions")}
              contributions={loaded.extensions}
            />
          )}
          {loaded.examples === 'failed' ? (
            <Text>{t('Error retrieving the examples')}</Text>
          ) : (
            <ContributionsPanel
              title={t('Examples ({count})', { count: loaded.examples.length })}
              emptyText={t("You haven't contributed any examples")}
              contributions={loaded.examples}
            />
          )}
          <Text color="secondary" size="body2">
            {t(
              'Missing some contributions? If you are the author, create a Pull Request on the corresponding GitHub repository after adding your username in the authors of the example or the extension - or directly ask the original author to add your username.',
            )}
          </Text>
        </>
      )}
    </div>
  );
}

interface ContributionsPanelProps {
  title: string;
  emptyText: string;
  /**
   * May be empty; the panel then still appears, with a count of 0 in its title and emptyText in
   * its body.
   */
  contributions: Contribution[];
}

/**
 * Keeps the order in which the service returned the entries.
 */
const ContributionsPanel = ({ title, emptyText, contributions }: ContributionsPanelProps) => (
  <FoldingSection costlyBody>
    <FoldingSectionHeader>
      <Text noMargin>{title}</Text>
    </FoldingSectionHeader>
    <FoldingSectionBody>
      {contributions.length === 0 && <EmptyMessage>{emptyText}</EmptyMessage>}
      {contributions.map(({ id, fullName, imageUrl, shortDescription }) => (
        <div key={id} style={{ display: 'flex', alignItems: 'center', gap: 8, marginBottom: 8 }}>
          {imageUrl && (
            <UsageTaggedImage
              src={imageUrl}
              alt={fullName}
              style={{ width: 64, height: 64, objectFit: 'contain' }}
            />
          )}
          <div style={{ minWidth: 0 }}>
            <Text noMargin>{fullName}</Text>
            <Text noMargin size="body2">
              {shortDescription}
            </Text>
          </div>
        </div>
      ))}
    </FoldingSectionBody>
  </FoldingSection>
);
