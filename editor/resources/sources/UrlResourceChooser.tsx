import type { Resource } from '@core/library';
import { isFetchableUrl } from '@editor/project/resourceUrls';
import { safeDecodeUriComponent } from '@foundation/files/urlPaths';
import { t } from '@foundation/i18n';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { TextField } from '@ui/fields/TextField';
import { TextFieldWithButtonRow } from '@ui/fields/TextFieldWithButtonRow';
import { useState } from 'react';

interface UrlResourceChooserProps {
  multiSelection: boolean;
  createNewResource(): Resource;
  onChooseResources(resources: Resource[]): void;
}

/**
 * Makes resources of URLs. Only their form is checked here: the page may not be allowed to fetch what the storage of
 * the project can, which reports the files that it fails to download.
 */
export function UrlResourceChooser({
  multiSelection,
  createNewResource,
  onChooseResources,
}: UrlResourceChooserProps) {
  const [text, setText] = useState('');
  const urls = text
    .split('\n')
    .map((line) => line.trim())
    .filter(Boolean);
  const wrongPositions = urls.flatMap((url, index) =>
    isFetchableUrl(url) && URL.canParse(url) ? [] : `#${index + 1}`,
  );

  const makeResource = (url: string): Resource => {
    const { pathname, hostname } = new URL(url);
    const resource = createNewResource();
    resource.setName(safeDecodeUriComponent(pathname.split('/').findLast(Boolean) ?? hostname));
    resource.setFile(url);
    resource.setOrigin('url', url);
    return resource;
  };

  return (
    <TextFieldWithButtonRow
      renderTextField={() => (
        <TextField
          fullWidth
          multiline={multiSelection}
          floatingLabelText={multiSelection ? t('Resource(s) URL(s) (one per line)') : t('Resource URL')}
          value={text}
          onChange={(_event, value) => setText(value)}
          errorText={
            wrongPositions.length > 0 &&
            t('Unable to verify URLs {0} . Please check they are correct.', { 0: wrongPositions.join(', ') })
          }
        />
      )}
      renderButton={(style) => (
        <RaisedButton
          style={style}
          primary
          label={t('Choose')}
          disabled={urls.length === 0 || wrongPositions.length > 0}
          onClick={() => onChooseResources(urls.map(makeResource))}
        />
      )}
    />
  );
}
