/*
 * Presents a measurement unit in two forms: a short symbol label built from its elements and
 * powers, and a block of text with its name, description and elements in words.
 */
import type { MeasurementUnit } from '@core/library';
import { mapFor } from '@editor/project/mapFor';
import { t } from '@foundation/i18n';
import { Column } from '@ui/layout/Column';
import { Text } from '@ui/text/Text';

/**
 * The position of each character is its digit, so the order matters.
 */
const superscripts = '⁰¹²³⁴⁵⁶⁷⁸⁹';

/**
 * A power of 1 adds nothing, 2 gives "²" and -2 gives "⁻²"; -1 keeps its digit, as in "s⁻¹".
 */
function formatPower(power: number): string {
  const digit = superscripts[Math.abs(power)] ?? '';
  if (power < 0) return `⁻${digit}`;
  return power >= 2 && power <= 5 ? digit : '';
}

/** For example "m · s⁻²". */
export const formatMeasurementUnitShortLabel = (unit: MeasurementUnit): string =>
  mapFor(
    0,
    unit.getElementsCount(),
    (index) => unit.getElementBaseUnit(index).getSymbol() + formatPower(unit.getElementPower(index)),
  ).join(' · ');

interface MeasurementUnitDescriptionProps {
  label: string;
  description: string;
  elementsWithWords: string;
}

/**
 * An empty description or element text leaves out its line.
 */
export const MeasurementUnitDescription = ({
  label,
  description,
  elementsWithWords,
}: MeasurementUnitDescriptionProps) => (
  <Column noMargin>
    <Text size="sub-title" color="inherit">
      {label}
    </Text>
    {description && <Text color="inherit">{description}</Text>}
    {elementsWithWords && (
      <Text color="inherit" style={{ fontStyle: 'italic' }}>
        {t('in {elementsWithWords}', { elementsWithWords })}
      </Text>
    )}
  </Column>
);
