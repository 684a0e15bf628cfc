import { FlatButton } from '@ui/buttons/FlatButton';
import { CollapsedIcon } from '@ui/icons/icons';

/** Leads from a widget to the page behind it. */
export const SeeMoreButton = ({ label, onClick }: { label: string; onClick: () => void }) => (
  <FlatButton primary label={label} rightIcon={<CollapsedIcon fontSize="small" />} onClick={onClick} />
);
