import type { CreditedName } from '@editor/services/asset';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { Link } from '@ui/text/Link';
import { Fragment } from 'react';

interface CreditedNamesProps {
  names: readonly string[];
  /** The store knows the websites of these. */
  known: readonly CreditedName[];
}

/** Authors or licenses, as in "Ada, Ben". */
export const CreditedNames = ({ names, known }: CreditedNamesProps) =>
  names.map((name, index) => {
    const website = known.find((each) => each.name === name)?.website;
    return (
      <Fragment key={name}>
        {index > 0 && ', '}
        {website ? (
          <Link href={website} onClick={() => EditorWindow.openExternalURL(website)}>
            {name}
          </Link>
        ) : (
          name
        )}
      </Fragment>
    );
  });
