import { i18n, type MessageDescriptor, msg, t } from '@foundation/i18n';
import { keyframes, styled } from '@mui/material/styles';
import { useEffect, useState } from 'react';

const chatWorkingLabels: MessageDescriptor[] = [
  msg('Reading the documentation'),
  msg('Analyzing the project'),
  msg('Reviewing the game structure'),
  msg('Studying the event sheets'),
  msg('Thinking through the approach'),
  msg('Considering the possibilities'),
  msg('Examining the behaviors'),
  msg('Reading through the events'),
  msg('Understanding the context'),
  msg('Evaluating the game logic'),
  msg('Reviewing the scene data'),
  msg('Analyzing the object properties'),
  msg('Thinking through the details'),
  msg('Reviewing the current state'),
  msg('Studying the object behaviors'),
  msg('Considering the best approach'),
];

/** In milliseconds. */
const labelDuration = 8000;

const reveal = keyframes({ from: { clipPath: 'inset(0 100% 0 0)' }, to: { clipPath: 'inset(0)' } });

const blink = keyframes({ '50%': { opacity: 0 } });

const Label = styled('span')({
  display: 'inline-block',
  color: 'var(--theme-text-secondary-color)',
  fontSize: 13,
  '@media (prefers-reduced-motion: no-preference)': {
    '&.typed': { animation: `${reveal} 0.6s steps(24)` },
    '&.typed::after': { content: '"▏"', animation: `${blink} 1s step-end infinite` },
  },
});

/** What is typed looks alive, for as long as nothing else does. */
const TypedLabel = ({ text, isTyped }: { text: string; isTyped: boolean }) => (
  <div role="status">
    <Label key={text} className={isTyped ? 'typed' : undefined}>
      {text}
    </Label>
  </div>
);

export const SendingLabel = () => <TypedLabel text={t('Sending...')} isTyped />;

/** In milliseconds, after the last call has ended: the next one often follows at once. */
const callLabelsDuration = 3000;

/** The labels of running calls, also for a while after there are none. */
function useLastingLabels(labels: readonly string[]): readonly string[] {
  const [lasting, setLasting] = useState(labels);
  if (labels.length > 0 && labels !== lasting) setLasting(labels);
  useEffect(() => {
    if (labels.length > 0) return;
    const timer = setTimeout(() => setLasting(labels), callLabelsDuration);
    return () => clearTimeout(timer);
  }, [labels]);
  return lasting;
}

/** What the AI is doing. Without labels of running calls, it is shown to think. */
export function WorkingLabel({ labels }: { labels: readonly string[] }) {
  const callLabels = useLastingLabels(labels);
  const texts = callLabels.length > 0 ? callLabels : chatWorkingLabels.map((label) => i18n._(label));
  const [index, setIndex] = useState(() => Math.floor(Math.random() * chatWorkingLabels.length));
  useEffect(() => {
    const timer = setInterval(
      // Never the same one twice in a row.
      () => setIndex((former) => former + 1 + Math.floor(Math.random() * Math.max(1, texts.length - 1))),
      labelDuration,
    );
    return () => clearInterval(timer);
  }, [texts.length]);
  return <TypedLabel text={`${texts[index % texts.length]}...`} isTyped={texts.length > 1} />;
}
