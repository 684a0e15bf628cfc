import { Trans } from '@foundation/i18n';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { Link } from '@ui/text/Link';
import { Text } from '@ui/text/Text';

/** A secondary text whose tagged part opens a page in the system's browser. */
export const TextWithLink = ({ id, href }: { id: string; href: string }) => (
  <Text color="secondary">
    <Trans
      id={id}
      components={[
        <Link key="link" href={href} onClick={() => EditorWindow.openExternalURL(href)}>
          {null}
        </Link>,
      ]}
    />
  </Text>
);
