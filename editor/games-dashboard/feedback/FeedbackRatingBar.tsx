import { LinearProgress } from '@ui/status/LinearProgress';
import { Text } from '@ui/text/Text';
import type { RatingRow } from './comments';

/** One rating, from 0 to 10. */
const FeedbackRatingBar = ({ label, value }: RatingRow) => (
  <div>
    <div style={{ display: 'flex', justifyContent: 'space-between', gap: 8 }}>
      <Text size="body2" noMargin>
        {label}
      </Text>
      <Text size="body2" noMargin>
        {Math.round(value * 10) / 10}
      </Text>
    </div>
    <LinearProgress variant="determinate" value={value * 10} style={{ height: 8, borderRadius: 8 }} />
  </div>
);

/** Side by side, where there is room. */
export const FeedbackRatings = ({ rows }: { rows: readonly RatingRow[] }) =>
  rows.length > 0 && (
    <div
      style={{
        display: 'grid',
        gridTemplateColumns: 'repeat(auto-fit, minmax(160px, 1fr))',
        gap: '8px 16px',
      }}
    >
      {rows.map((row) => (
        <FeedbackRatingBar {...row} key={row.key} />
      ))}
    </div>
  );
