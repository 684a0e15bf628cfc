import { i18n, type MessageDescriptor, msg } from '@foundation/i18n';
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

const Label = styled('span')({
  display: 'inline-block',
  color: 'var(--theme-text-secondary-color)',
  fontSize: 13,
  '@media (prefers-reduced-motion: no-preference)': { animation: `${reveal} 0.6s steps(24)` },
});

/** What the AI is doing. Without labels of running calls, it is shown to think. */
export function WorkingLabel({ labels }: { labels: readonly string[] }) {
  const texts = labels.length > 0 ? labels : chatWorkingLabels.map((label) => i18n._(label));
  const [index, setIndex] = useState(() => Math.floor(Math.random() * chatWorkingLabels.length));
  useEffect(() => {
    const timer = setInterval(
      // Never the same one twice in a row.
      () => setIndex((former) => former + 1 + Math.floor(Math.random() * Math.max(1, texts.length - 1))),
      labelDuration,
    );
    return () => clearInterval(timer);
  }, [texts.length]);
  const text = texts[index % texts.length];
  return (
    <div role="status">
      <Label key={text}>{text}...</Label>
    </div>
  );
}
