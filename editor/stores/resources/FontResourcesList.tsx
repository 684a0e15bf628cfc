/*
 * Lists fonts as rows with name, license and a sample image, and leaves scrolling, selection and
 * the keyboard to the shared row list.
 */
import { t } from '@foundation/i18n';
import { UsageTaggedImage } from '@ui/media/UsageTaggedImage';
import { Text } from '@ui/text/Text';
import { textEllipsisStyle } from '@ui/text/textEllipsisStyle';
import { ResourceRows } from './ResourceRows';
import type { ResourcesProps } from './ResourceStore';

/**
 * Used for the box and the image alike: a wide sample scrolls sideways, and a font without one
 * keeps an empty strip.
 */
const sampleHeight = 60;

/**
 * Only a lower-case ending is cut from the name: "Lato.ttf" shows as "Lato", but "Lato.TTF" stays
 * whole.
 */
export const FontResourcesList = (props: ResourcesProps) => (
  <ResourceRows
    {...props}
    label={t('Fonts')}
    rowHeight={130}
    empty={
      <>
        {t('Your search and filters did not return any result.')}
        <br />
        {t('If you need support for a specific language, please contact us.')}
      </>
    }
    renderRow={({ name, license, previewImageUrl }) => (
      <>
        <div style={{ padding: '8px 12px' }}>
          <Text noMargin size="sub-title" style={textEllipsisStyle}>
            {name.replace(/\.(otf|ttf)$/, '')}
          </Text>
          <Text noMargin size="body-small" color="secondary" style={textEllipsisStyle}>
            {license}
          </Text>
        </div>
        <div style={{ height: sampleHeight, overflowX: 'auto', backgroundColor: 'white' }}>
          {previewImageUrl && <UsageTaggedImage src={previewImageUrl} style={{ height: sampleHeight }} />}
        </div>
      </>
    )}
  />
);
