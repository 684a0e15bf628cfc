/*
 * Shows the announcements from the service as a column of notices. The feed reads the list and its
 * error from one catalogue, narrows the list by level and by what the user has hidden, and hands
 * what is left to one message component per announcement. That component picks the texts for the
 * user's language, parses the Markdown and decides what a click does. Hiding a notice writes its
 * id to the preference that the feed filters by, so the catalogue itself isn't touched.
 */
import { useCatalogue } from '@editor/services/Catalogue';
import type { Announcement } from '@editor/services/release';
import { RouterContext } from '@editor/workbench/RouterContext';
import { i18n, t } from '@foundation/i18n';
import { ProductConfig } from '@foundation/ProductConfig';
import { usePreference, usePreferences } from '@foundation/preferences/usePreference';
import { useStoreValue } from '@foundation/Store';
import { selectLocalizedText } from '@foundation/text/selectLocalizedText';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { styled } from '@mui/material/styles';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { Records } from '@ui/errors/RecordBoundary';
import { LoadedContent } from '@ui/status/LoadedContent';
import { type NoticeKind, NoticeMessage } from '@ui/status/NoticeMessage';
import { MarkdownText } from '@ui/text/MarkdownText';
import { Text } from '@ui/text/Text';
import { useWindowSize } from '@ui/window/useWindowSize';
import { useContext } from 'react';
import { stores } from '../stores';
import { parseAnnouncementMarkdown } from './announcements';
import { announcementPreferences } from './preferences';

interface AnnouncementsFeedProps {
  /** Without it, all are shown. */
  level?: 'urgent';
  /** Users can hide what they have read. */
  canClose?: boolean;
  /** Where the announcements are beside the point, nothing is shown until there are some. */
  hideLoader?: boolean;
}

export function AnnouncementsFeed({ level, canClose, hideLoader }: AnnouncementsFeedProps) {
  const { announcements: catalogue } = stores;
  const announcements = useCatalogue(catalogue);
  const error = useStoreValue(catalogue.store, (state) => state.error);
  const hiddenAnnouncements = usePreference(announcementPreferences.hiddenAnnouncements);
  // With `hideLoader`, a first load that fails stays invisible too: the list is still null, so the
  // error text and its retry below aren't reached. The hooks stay above this return because React
  // needs them to run in the same order at every render.
  if (!catalogue.isAvailable() || (hideLoader && !announcements)) return null;
  return (
    <LoadedContent
      value={announcements}
      error={error}
      errorText={t("Can't load the announcements. Verify your internet connection or try again later.")}
      onRetry={() => void catalogue.reload()}
    >
      {(loaded) => {
        // Hidden ids count only where `canClose` is set. An urgent announcement that was dismissed
        // in a closable feed still appears in a feed without that flag.
        const shown = loaded
          .filter((announcement) => !level || announcement.level === level)
          .filter(({ id }) => !canClose || !hiddenAnnouncements[id]);
        // An empty column would still take up its 20 pixels of padding.
        if (shown.length === 0) return null;
        return (
          <div style={{ display: 'flex', flexDirection: 'column', gap: 8, paddingBottom: 20 }}>
            <Records>
              {shown.map((announcement) => (
                <AnnouncementMessage key={announcement.id} announcement={announcement} canClose={canClose} />
              ))}
            </Records>
          </div>
        );
      }}
    </LoadedContent>
  );
}

/**
 * Widened to strings so that `includes` accepts whatever type an announcement has, while
 * `satisfies` makes a misspelled kind fail to compile.
 */
const noticeKinds: readonly string[] = ['info', 'warning', 'error', 'valid'] satisfies NoticeKind[];

/**
 * `:focus-within` gives keyboard users the same effect when the button or link inside has the
 * focus.
 */
const ClickableMessage = styled('div')({
  transition: 'transform 0.3s ease-in-out',
  '&:hover, &:focus-within': { transform: 'scale(1.02)' },
});

function AnnouncementMessage({ announcement, canClose }: { announcement: Announcement; canClose?: boolean }) {
  const { id, type, buttonUrl } = announcement;
  const { setEntry } = usePreferences();
  const { navigateToRoute } = useContext(RouterContext);
  const { isMobile } = useWindowSize();
  const title = selectLocalizedText(i18n, announcement.titleByLocale);
  const buttonLabel = selectLocalizedText(i18n, announcement.buttonLabelByLocale);
  const message = selectLocalizedText(
    i18n,
    (isMobile && announcement.mobileMarkdownMessageByLocale) || announcement.markdownMessageByLocale,
  );
  // There are three outcomes. Plain text isn't clickable. An image linked to a web page stays a
  // link in the Markdown, and `target` is null. An image linked to a place in the editor loses its
  // link here, so that the button below can wrap it without a link nested inside.
  const { markdown, isClickable, target } = parseAnnouncementMarkdown(message, ProductConfig.webEditorUrl);
  const content = <MarkdownText source={markdown} />;
  // A type outside the known kinds is shown as 'info'. The button on the right needs both a label
  // and a URL: with one of them missing, it is left out.
  const notice = (
    <NoticeMessage
      kind={noticeKinds.includes(type) ? (type as NoticeKind) : 'info'}
      background="dark"
      hideButtonSize="small"
      onHide={canClose ? () => setEntry(announcementPreferences.hiddenAnnouncements, id, true) : undefined}
      renderRightButton={() =>
        buttonLabel &&
        buttonUrl && (
          <RaisedButton primary label={buttonLabel} onClick={() => EditorWindow.openExternalURL(buttonUrl)} />
        )
      }
    >
      {title && (
        <Text noMargin size="block-title">
          {title}
        </Text>
      )}
      {target ? (
        <button
          type="button"
          onClick={() => navigateToRoute(target.route, target.routeArguments)}
          style={{ all: 'unset', cursor: 'pointer' }}
        >
          {content}
        </button>
      ) : (
        content
      )}
    </NoticeMessage>
  );
  // This doesn't depend on `target`: a linked image that opens a web page gets the hover effect as
  // well.
  return isClickable ? <ClickableMessage>{notice}</ClickableMessage> : notice;
}
