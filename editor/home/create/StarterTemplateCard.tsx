/*
 * Shows one bundled game as a picture card with two buttons below it. What can be done depends on
 * the dimension of the template and on where the editor runs: an editable one can be opened by
 * clicking the card or the main button, and played as a second choice. Otherwise playing comes
 * first, and the second button hands the template over to the desktop app through a link.
 */
import {
  type BundledTemplate,
  getBundledExampleShortHeader,
  getBundledTemplatePlayUrl,
  getBundledTemplatePreviewUrl,
} from '@editor/storage/bundledTemplates';
import { useProjectFiles } from '@editor/workbench/useProjectFiles';
import { t } from '@foundation/i18n';
import { isDesktop } from '@foundation/optionalRequire';
import { ProductConfig } from '@foundation/ProductConfig';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { FlatButton } from '@ui/buttons/FlatButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { CardWidget } from '@ui/layout/CardWidget';
import { ImageWithFallback } from '@ui/media/ImageWithFallback';
import { Text } from '@ui/text/Text';

/** A game that comes with the editor, to play or to start from. */
export function StarterTemplateCard({ template }: { template: BundledTemplate }) {
  const { onSelectExampleShortHeader } = useProjectFiles();
  const { slug, name, shortDescription, dimension } = template;
  // 2D templates can be edited everywhere; those of any other dimension only in the desktop app.
  // In the browser their card has no click handler at all.
  const isEditable = dimension === '2D' || isDesktop;
  const choose = () => {
    // The lookup can come back empty, in which case the click does nothing.
    const example = getBundledExampleShortHeader(slug);
    if (example) onSelectExampleShortHeader(example);
  };
  const play = () => EditorWindow.openExternalURL(getBundledTemplatePlayUrl(template));

  // The span of two matches the two children, card and buttons, whose row heights come from the
  // surrounding grid. A third child would need a larger span here and in the example cards that
  // sit in the same grid. The slug in the desktop link is percent-encoded, so a character such as
  // "&" can't end the parameter early.
  return (
    // Cards have the height of their neighbours, however many lines the buttons below them need.
    <div style={{ display: 'grid', gridRow: 'span 2', gridTemplateRows: 'subgrid', rowGap: 8 }}>
      <CardWidget id={`start-template-${slug}`} size="banner" onClick={isEditable ? choose : undefined}>
        <ImageWithFallback
          src={getBundledTemplatePreviewUrl(slug)}
          alt=""
          style={{ width: '100%', aspectRatio: '16 / 9', objectFit: 'cover', borderRadius: 0 }}
        />
        <div style={{ padding: '8px 12px 12px' }}>
          <Text noMargin size="block-title">
            {name}
          </Text>
          <Text noMargin size="body-small" color="secondary">
            {shortDescription}
          </Text>
        </div>
      </CardWidget>
      <div style={{ display: 'flex', flexWrap: 'wrap', alignItems: 'start', alignContent: 'start', gap: 8 }}>
        {isEditable ? (
          <>
            <RaisedButton primary label={t('Edit')} onClick={choose} />
            <FlatButton label={t('Play in the browser')} onClick={play} />
          </>
        ) : (
          <>
            <RaisedButton primary label={t('Play in the browser')} onClick={play} />
            <FlatButton
              label={t('Open in the desktop app')}
              onClick={() =>
                window.location.assign(
                  `${ProductConfig.desktopAppProtocol}://open?template=${encodeURIComponent(slug)}`,
                )
              }
            />
          </>
        )}
      </div>
    </div>
  );
}
