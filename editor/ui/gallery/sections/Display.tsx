/*
 * Shows the parts that present content rather than edit it: tabs, folding sections, text, images,
 * placeholders, error handling and the icons. Most examples are static. Two pieces of state drive
 * the rest: the selected tab, and a flag that makes a component throw on purpose in two places at
 * once.
 */
import { useState } from 'react';
import { FlatButton } from '../../buttons/FlatButton';
import { ErrorBoundary } from '../../errors/ErrorBoundary';
import { Records } from '../../errors/RecordBoundary';
import * as icons from '../../icons/icons';
import { FoldingSection, FoldingSectionBody, FoldingSectionHeader } from '../../layout/FoldingSection';
import { Tabs } from '../../layout/Tabs';
import { ImageWithFallback } from '../../media/ImageWithFallback';
import { QrCode } from '../../media/QrCode';
import { EmptyStatePlaceholder } from '../../status/EmptyStatePlaceholder';
import { Link } from '../../text/Link';
import { MarkdownText } from '../../text/MarkdownText';
import { Subheader } from '../../text/Subheader';
import { Text } from '../../text/Text';
import { drawing } from '../drawing';
import { Example } from '../Example';

/**
 * Covers inline styles, a quote, a code block and a list, with blank lines keeping the blocks
 * apart. The backticks are escaped because they would otherwise end the template string. The image
 * handler, the script and the last link each set window.hasRunForeignCode if they run, so that
 * global tells whether the rendered text executed anything.
 */
const markdown = `A **game** with *style*, \`code\` and a [link](https://example.com).

> Quoted from a player.

\`\`\`
const enemies = scene.getObjects('Enemy');
for (const enemy of enemies) enemy.setX(0);
\`\`\`

- One
- Two <img src=x onerror="window.hasRunForeignCode = true">

<script>window.hasRunForeignCode = true</script>

[Not a link](javascript:window.hasRunForeignCode=true)`;

/**
 * Throws while rendering, since React error boundaries catch errors from render but not from event
 * handlers. The return type never fits a function that cannot return.
 */
function Broken(): never {
  throw new Error('This area can not be drawn.');
}

/**
 * The icon example walks over every export of the icons module, so a new icon appears without a
 * change here. It also means that each runtime export of that module has to be a component that
 * takes titleAccess.
 */
export function Display() {
  // Must match one of the option values, which double as the labels; "events" selects the second
  // tab.
  const [tab, setTab] = useState('events');
  // One click breaks both the ErrorBoundary area and the second record. The area's minimum height
  // goes from 0 to 420 at the same moment, to give the error display room. Nothing here sets the
  // flag back, so the section has to be mounted again to start over.
  const [isBroken, setIsBroken] = useState(false);
  return (
    <>
      <Example title="Tabs">
        <div style={{ width: '100%' }}>
          <Tabs
            value={tab}
            onChange={setTab}
            options={['scene', 'events', 'resources', 'debugger'].map((value) => ({ value, label: value }))}
          />
        </div>
      </Example>
      <Example title="FoldingSection">
        <div style={{ width: '100%' }}>
          <FoldingSection defaultExpanded>
            <FoldingSectionHeader actions={<FlatButton label="Add" />}>
              <Text noMargin>Behaviors</Text>
            </FoldingSectionHeader>
            <FoldingSectionBody>
              <Text noMargin>What the object does by itself.</Text>
            </FoldingSectionBody>
          </FoldingSection>
          <FoldingSection kind="answer">
            <FoldingSectionHeader>
              <Text noMargin>Show the answer</Text>
            </FoldingSectionHeader>
            <FoldingSectionBody>42</FoldingSectionBody>
          </FoldingSection>
        </div>
      </Example>
      <Example title="MarkdownText">
        <MarkdownText source={markdown} isStandaloneText />
      </Example>
      <Example title="Link, Subheader and QrCode">
        <Text noMargin>
          <Link href="https://example.com">A link</Link>{' '}
          <Link href="https://example.com" disabled>
            disabled
          </Link>
        </Text>
        <Subheader>Recently used</Subheader>
        <QrCode url="https://example.com" size={96} />
      </Example>
      <Example title="ImageWithFallback">
        <ImageWithFallback src={drawing} alt="A diamond" style={{ width: 120, height: 80 }} />
        <ImageWithFallback src="" alt="Missing" style={{ width: 120, height: 80 }} />
      </Example>
      <Example title="EmptyStatePlaceholder">
        <EmptyStatePlaceholder
          title="Add your first event"
          description="Events say what happens in your game, and when."
          actionLabel="Add an event"
          onAction={() => {}}
          secondaryActionLabel="Browse examples"
          onSecondaryAction={() => {}}
        />
      </Example>
      <Example title="ErrorBoundary">
        <FlatButton label="Break" onClick={() => setIsBroken(true)} />
        <div style={{ position: 'relative', flex: 1, minHeight: isBroken ? 420 : 0 }}>
          <ErrorBoundary componentTitle="Gallery" scope="gallery">
            {isBroken && <Broken />}
          </ErrorBoundary>
        </div>
      </Example>
      <Example title="Records">
        <Records>
          <Text>The first record</Text>
          {isBroken ? <Broken /> : <Text>The second one, until the area above breaks</Text>}
        </Records>
      </Example>
      <Example title="Icons">
        {Object.entries(icons).map(([name, Icon]) => (
          <Icon key={name} titleAccess={name} />
        ))}
      </Example>
    </>
  );
}
