import { getHelpLink } from '@foundation/helpLinks';
import { Trans } from '@foundation/i18n';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { OptionalLink } from '@ui/text/Link';
import { Text } from '@ui/text/Text';

interface HelpTextProps {
  /** With the words of the link between <0> and </0>. */
  text: string;
  helpPath: string;
  align?: 'center';
}

/** A text that leads to a page of the documentation, where there is one. */
export function HelpText({ text, helpPath, align }: HelpTextProps) {
  const url = getHelpLink(helpPath);
  return (
    <Text noMargin color="secondary" align={align}>
      <Trans
        id={text}
        components={[
          <OptionalLink key="link" href={url} onClick={() => EditorWindow.openExternalURL(url)}>
            {null}
          </OptionalLink>,
        ]}
      />
    </Text>
  );
}
