import { styled } from '@mui/material/styles';
import { CollapsedIcon, ExpandedIcon } from '@ui/icons/icons';

const size = { flexShrink: 0, width: 18, height: 18 };

const Button = styled('button')({
  ...size,
  display: 'flex',
  alignItems: 'center',
  padding: 0,
  border: 0,
  background: 'none',
  color: 'inherit',
  cursor: 'pointer',
});

/** The arrow of a row in a dense tree. Without `onToggle`, only its room. */
export function FoldToggle({
  name,
  isOpen,
  onToggle,
}: {
  name: string;
  isOpen?: boolean;
  onToggle?(): void;
}) {
  if (!onToggle) return <span style={size} />;
  const Icon = isOpen ? ExpandedIcon : CollapsedIcon;
  return (
    <Button type="button" aria-label={name} aria-expanded={isOpen} onClick={onToggle}>
      <Icon style={{ fontSize: 14 }} />
    </Button>
  );
}
