import { isCompatibleWithEditorVersion } from '@editor/project/extensionVersions';
import type { ExampleShortHeader } from '@editor/services/asset';
import { t } from '@foundation/i18n';
import { capitalize } from '@foundation/text/capitalize';
import { getAppVersion } from '@foundation/version';
import { Chip } from '@ui/chips/Chip';
import { UserChip } from '@ui/chips/UserChip';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { ImageWithFallback } from '@ui/media/ImageWithFallback';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { MarkdownText } from '@ui/text/MarkdownText';
import { Text } from '@ui/text/Text';
import { UiThemeContext } from '@ui/themes/UiThemeContext';
import { useContext } from 'react';

function DifficultyChip({ level }: { level: string }) {
  const colors = useContext(UiThemeContext).example.difficulty.color;
  const color = colors[level as keyof typeof colors];
  const labels: Record<string, string> = {
    simple: t('Simple'),
    advanced: t('Advanced'),
    expert: t('Expert'),
  };
  return (
    <Chip
      size="small"
      variant="outlined"
      label={labels[level] ?? capitalize(level)}
      style={{ color, borderColor: color }}
    />
  );
}

function SizeChip({ level }: { level: string }) {
  const labels: Record<string, string> = {
    tiny: t('Tiny'),
    small: t('Short'),
    medium: t('Medium'),
    big: t('Long'),
    huge: t('Huge'),
  };
  return <Chip size="small" label={labels[level] ?? capitalize(level)} />;
}

/** What the game is like that the new one starts from. */
export function ExampleInformation({ example }: { example: ExampleShortHeader }) {
  const { name, shortDescription, description, difficultyLevel, codeSizeLevel, authors } = example;
  const [imageUrl] = example.previewImageUrls;
  return (
    <ColumnStack noMargin>
      {!isCompatibleWithEditorVersion(getAppVersion(), example.varnothVersion) && (
        <NoticeMessage kind="error">
          {t('Download the latest version of Varnoth to check out this example!')}
        </NoticeMessage>
      )}
      <div style={{ display: 'flex', flexWrap: 'wrap', gap: 16 }}>
        {imageUrl && (
          <ImageWithFallback
            src={imageUrl}
            alt=""
            style={{
              height: 150,
              aspectRatio: imageUrl.endsWith('square-icon.png') ? '1 / 1' : '16 / 9',
              objectFit: 'cover',
              borderRadius: 8,
            }}
          />
        )}
        <div style={{ flex: '1 1 240px', minWidth: 0 }}>
          <div style={{ display: 'flex', flexWrap: 'wrap', gap: 4 }}>
            {difficultyLevel && <DifficultyChip level={difficultyLevel} />}
            {codeSizeLevel && <SizeChip level={codeSizeLevel} />}
            {authors?.map((author) => (
              <UserChip key={author.id} user={author} isClickable />
            ))}
          </div>
          <Text size="block-title">{name}</Text>
          <Text noMargin displayAsBlockContainer>
            <MarkdownText source={shortDescription} />
          </Text>
          {description && (
            <Text displayAsBlockContainer>
              <MarkdownText source={description} allowParagraphs />
            </Text>
          )}
        </div>
      </div>
    </ColumnStack>
  );
}
