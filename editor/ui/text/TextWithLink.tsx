import { Trans } from '@foundation/i18n';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { OptionalLink } from './Link';
import { Text, type TextProps } from './Text';

interface TextWithLinkProps extends Pick<TextProps, 'noMargin' | 'align'> {
  /** With the words of the link between <0> and </0>. */
  id: string;
  href: string;
}

/** A secondary text that leads to a page in the system's browser, where there is one. */
export const TextWithLink = ({ id, href, ...textProps }: TextWithLinkProps) => (
  <Text color="secondary" {...textProps}>
    <Trans
      id={id}
      components={[
        <OptionalLink key="link" href={href} onClick={() => EditorWindow.openExternalURL(href)}>
          {null}
        </OptionalLink>,
      ]}
    />
  </Text>
);
