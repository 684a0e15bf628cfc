/*
 * Turns typed URLs into new resources that refer to them. The text is split into lines, each line
 * is checked for its form at once, and outside the desktop the URLs are also requested after a
 * pause in typing. Both checks end in a single error text, which disables the button while it
 * isn't empty. Pressing the button makes one resource for each URL and passes them to the caller,
 * which owns them from then on.
 */
import type { Resource } from '@core/library';
import { isFetchableUrl } from '@editor/project/resourceUrls';
import { safeDecodeUriComponent } from '@foundation/files/urlPaths';
import { t } from '@foundation/i18n';
import { isDesktop } from '@foundation/optionalRequire';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { TextField } from '@ui/fields/TextField';
import { TextFieldWithButtonRow } from '@ui/fields/TextFieldWithButtonRow';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { useEffect, useState } from 'react';
import { urlOriginName } from '../resourceEdits';

interface UrlResourceChooserProps {
  multiSelection: boolean;
  createNewResource(): Resource;
  onChooseResources(resources: Resource[]): void;
}

/** In milliseconds. */
const verificationDelay = 500;
/**
 * Applies to each request on its own. Running out of time rejects the fetch, which counts as
 * "failed".
 */
const verificationTimeout = 5000;

/** The status code of each URL, or "failed" when one can't be reached. */
type Verification = number[] | 'failed';

/**
 * Requests the URLs once typing pauses. Not on the desktop: the main process downloads what the page may not fetch, and
 * reports its own failures.
 */
function useVerification(text: string): Verification {
  // Keeps the text along with its result, so that a result can be recognised as outdated after
  // further typing.
  const [result, setResult] = useState<{ text: string; verification: Verification } | null>(null);
  useEffect(() => {
    const urls = splitUrls(text);
    if (isDesktop || !urls.every(isWellFormed)) return;
    // Clearing the timer stops a check that hasn't begun; this flag discards the result of one
    // whose requests are already under way.
    let isCurrent = true;
    // The status is enough, so the body is cancelled instead of being downloaded. It can be null,
    // for which there is nothing to cancel.
    const getStatus = async (url: string) => {
      const { status, body } = await fetch(url, { signal: AbortSignal.timeout(verificationTimeout) });
      await body?.cancel();
      return status;
    };
    const timer = setTimeout(async () => {
      // One rejected request makes the whole result "failed", without telling which URL caused it.
      // An error status such as 404 doesn't reject and stays in the list at the position of its
      // URL.
      const verification = await Promise.all(urls.map(getStatus)).catch(() => 'failed' as const);
      if (isCurrent) setResult({ text, verification });
    }, verificationDelay);
    return () => {
      isCurrent = false;
      clearTimeout(timer);
    };
  }, [text]);
  // An empty list stands for "no status yet", which getErrorText reads as no error.
  return result?.text === text ? result.verification : [];
}

/**
 * Blank lines are dropped before counting, so in "a", blank, "b" the second URL is #2 although it
 * is on the third line.
 */
const splitUrls = (text: string): string[] =>
  text
    .split('\n')
    .map((line) => line.trim())
    .filter(Boolean);
/**
 * Includes URL.canParse because makeResource calls the URL constructor, which throws on text that
 * it can't parse.
 */
const isWellFormed = (url: string): boolean => isFetchableUrl(url) && URL.canParse(url);

function getErrorText(urls: string[], verification: Verification): string {
  if (verification === 'failed')
    return t('There was an error verifying the URL(s). Please check they are correct.');
  // A missing status counts as 200, so well-formed URLs pass until they are verified. Statuses
  // 200, 404 and 200 give "#2".
  const positions = urls.flatMap((url, index) =>
    isWellFormed(url) && (verification[index] ?? 200) < 400 ? [] : `#${index + 1}`,
  );
  return positions.length > 0
    ? t('Unable to verify URLs {0} . Please check they are correct.', { 0: positions.join(', ') })
    : '';
}

export function UrlResourceChooser({
  multiSelection,
  createNewResource,
  onChooseResources,
}: UrlResourceChooserProps) {
  const [text, setText] = useState('');
  const urls = splitUrls(text);
  const errorText = getErrorText(urls, useVerification(text));

  // Names the resource after the last part of the path that isn't empty, without the query:
  // "/art/my%20cat.png" gives "my cat.png", "/art/" gives "art", and a bare "/" falls back to the
  // host name. The URL is kept both as the file and as the origin.
  const makeResource = (url: string): Resource => {
    const { pathname, hostname } = new URL(url);
    const resource = createNewResource();
    resource.setName(safeDecodeUriComponent(pathname.split('/').findLast(Boolean) ?? hostname));
    resource.setFile(url);
    resource.setOrigin(urlOriginName, url);
    return resource;
  };

  return (
    <>
      <TextFieldWithButtonRow
        renderTextField={() => (
          <TextField
            fullWidth
            multiline={multiSelection}
            floatingLabelText={multiSelection ? t('Resource(s) URL(s) (one per line)') : t('Resource URL')}
            value={text}
            onChange={(_event, value) => setText(value)}
            errorText={errorText}
          />
        )}
        renderButton={(style) => (
          <RaisedButton
            style={style}
            primary
            label={t('Choose')}
            disabled={urls.length === 0 || !!errorText}
            onClick={() => onChooseResources(urls.map(makeResource))}
          />
        )}
      />
      {!isDesktop && (
        <NoticeMessage kind="warning">
          {t(
            "The URLs must be public and stay accessible while you work on this project - they won't be stored inside the project file. When exporting a game, the resources pointed by these URLs will be downloaded and stored inside the game.",
          )}
        </NoticeMessage>
      )}
    </>
  );
}
