/*
 * Shows the video of a course chapter: as a player, or as a darkened still picture with a lock.
 * Both take the id of the video from the chapter's link through parseVideoShortLink and share one
 * size and title. Where no id is found, the player gives way to a button that opens the link, and
 * the picture to nothing.
 */
import type { CourseChapter } from '@editor/services/learning';
import { i18n, t } from '@foundation/i18n';
import { getServiceUrl } from '@foundation/services/serviceUrls';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { FlatButton } from '@ui/buttons/FlatButton';
import { useWindowSize } from '@ui/window/useWindowSize';
import { Lock } from 'lucide-react';
import type { CSSProperties } from 'react';

/** The id of a video on the site for videos. Null for any other link. */
function parseVideoShortLink(link: string | undefined): string | null {
  // The slash after the site matters: without it, a longer host name that begins the same would
  // match too. If no site is configured, every link gives null.
  const site = getServiceUrl('videoLinks');
  if (!link || !site || !link.startsWith(`${site}/`) || !URL.canParse(link)) return null;
  // The id is the last part of the path, without the query: "/abc?x=1" gives "abc". A path that
  // ends in a slash gives an empty id, which is logged and returned as null.
  const id = new URL(link).pathname.split('/').at(-1);
  if (!id) console.error('The video URL is badly formatted', link);
  return id || null;
}

function useVideoStyle(): CSSProperties {
  const isExtraLarge = useWindowSize().windowSize === 'xlarge';
  return {
    width: '100%',
    minWidth: 300,
    maxWidth: isExtraLarge ? 960 : 640,
    aspectRatio: '16 / 9',
    border: 'none',
    borderRadius: 8,
  };
}

const getTitle = ({ title }: CourseChapter): string => t('Video for lesson {0}', { 0: title });

/** Plays in the page if it is on the known site, and else in the browser. */
export function ChapterVideo({ chapter }: { chapter: CourseChapter }) {
  const style = useVideoStyle();
  const { videoUrl } = chapter;
  const id = parseVideoShortLink(videoUrl);
  // With no link at all there is nothing to open either, so this comes before the button.
  if (!videoUrl) return null;
  if (!id)
    return <FlatButton label={t('Watch the video')} onClick={() => EditorWindow.openExternalURL(videoUrl)} />;
  // The player gets the language without the region: "pt_BR" gives "pt".
  const language = i18n.locale.split('_')[0]!;
  const query = new URLSearchParams({ cc_load_policy: '1', cc_lang_pref: 'en', hl: language });
  return (
    <iframe
      title={getTitle(chapter)}
      loading="lazy"
      src={`${getServiceUrl('videoPlayer')}/embed/${id}?${query}`}
      referrerPolicy="strict-origin-when-cross-origin"
      allow="fullscreen"
      allowFullScreen
      style={{ display: 'block', margin: '12px 0', ...style }}
      // The player doesn't learn who the user is.
      {...{ credentialless: '' }}
    />
  );
}

/** Stands for the video of a chapter that the user doesn't own. */
export function ChapterVideoPicture({ chapter }: { chapter: CourseChapter }) {
  const style = useVideoStyle();
  const id = parseVideoShortLink(chapter.videoUrl);
  if (!id) return null;
  return (
    <div style={{ position: 'relative', overflow: 'hidden', flex: '2 1 300px', ...style }}>
      <img
        src={`${getServiceUrl('videoPictures')}/vi/${id}/sddefault.jpg`}
        alt={getTitle(chapter)}
        loading="lazy"
        style={{ width: '100%', height: '100%', objectFit: 'cover' }}
      />
      <div
        style={{
          position: 'absolute',
          inset: 0,
          display: 'grid',
          placeItems: 'center',
          color: 'white',
          background: 'rgb(0 0 0 / 60%)',
        }}
      >
        <Lock size={60} aria-hidden />
      </div>
    </div>
  );
}
