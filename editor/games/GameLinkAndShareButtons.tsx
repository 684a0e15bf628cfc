/*
 * Shows the link to a published game with the share buttons beside or below it, both for the same
 * url.
 */
import { ShareLink } from '@ui/text/ShareLink';
import { ShareButtons } from './ShareButtons';

interface GameLinkAndShareButtonsProps {
  /** Where the published game is. */
  url: string;
  display: 'column' | 'line';
}

/**
 * In a line, the link takes 500 pixels at most and shrinks when there is less room.
 */
export const GameLinkAndShareButtons = ({ url, display }: GameLinkAndShareButtonsProps) => (
  <div
    style={{
      display: 'flex',
      gap: 8,
      minWidth: 0,
      ...(display === 'column' ? { flexDirection: 'column' } : { alignItems: 'center' }),
    }}
  >
    <div style={{ flex: display === 'column' ? undefined : '0 1 500px', minWidth: 0 }}>
      <ShareLink url={url} />
    </div>
    <ShareButtons url={url} />
  </div>
);
