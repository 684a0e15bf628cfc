/*
 * Renders the property row for an extension's help page and, below it, a note on what the entered
 * value opens, with a link to test it. The same two predicates decide whether the value is an
 * error or gets the note, so both never show at once.
 */
import { CompactPropertiesEditorRowField } from '@editor/properties/compact/CompactPropertiesEditorRowField';
import { getHelpLink, isAbsoluteHttpUrl, isRelativeHelpPath } from '@foundation/helpLinks';
import { t } from '@foundation/i18n';
import { CompactSemiControlledTextField } from '@ui/compactFields/CompactSemiControlledTextField';
import { MarkdownText } from '@ui/text/MarkdownText';
import { Text } from '@ui/text/Text';

function explain(path: string): string {
  const kind = isRelativeHelpPath(path)
    ? t('This is a relative path that will open in the Varnoth wiki.')
    : t('This is link to a webpage.');
  // The link is put inside the `<...>` of a Markdown link, which a line break or an angle bracket
  // would end early or break. Encoding just these and other whitespace leaves the rest as it is:
  // `/a>b` becomes `/a%3Eb`.
  const link = getHelpLink(path).replace(/[\s<>]/g, encodeURIComponent);
  return link ? `${kind} [${t('Click here to test the link.')}](<${link}>)` : kind;
}

interface HelpPageUrlFieldProps {
  helpPath: string;
  onChangeHelpPath(path: string): void;
}

export function HelpPageUrlField({ helpPath, onChangeHelpPath }: HelpPageUrlFieldProps) {
  const isLink = isRelativeHelpPath(helpPath) || isAbsoluteHttpUrl(helpPath);
  // Empty is valid, since an extension may have no help page.
  const isWrong = helpPath !== '' && !isLink;
  return (
    <div>
      <CompactPropertiesEditorRowField
        label={t('Help page URL')}
        markdownDescription={t(
          "This can either be a URL to a web page, or a path starting with a slash that will be opened in the Varnoth wiki. Leave empty if there is no help page, although it's recommended you eventually write one if you distribute the extension.",
        )}
        field={
          <CompactSemiControlledTextField
            value={helpPath}
            onChange={onChangeHelpPath}
            errored={isWrong}
            errorText={isWrong && t('This is not a URL starting with "http://" or "https://".')}
          />
        }
      />
      {isLink && (
        <Text size="body-small" color="secondary" displayAsBlockContainer>
          <MarkdownText source={explain(helpPath)} />
        </Text>
      )}
    </div>
  );
}
