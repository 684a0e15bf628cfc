/*
 * Draws the card of a course, with its picture, progress, level and price. The course gives the
 * texts, the listing from the shop gives the price, and the completion gives the progress. Listing
 * and completion may be absent, and the card is drawn without waiting for them. It keeps no state,
 * and a click is left to the caller.
 */
import type { Course } from '@editor/services/learning';
import type { ProductListingData } from '@editor/services/shop';
import { PriceTag } from '@editor/stores/products/PriceTag';
import { defaultUsageType } from '@editor/stores/products/productPrices';
import { i18n, t } from '@foundation/i18n';
import { selectLocalizedText } from '@foundation/text/selectLocalizedText';
import { CardPicture } from '@ui/cards/ThumbnailCard';
import { Chip } from '@ui/chips/Chip';
import { CardWidget } from '@ui/layout/CardWidget';
import { CompletionProgressBar } from '@ui/status/CompletionProgressBar';
import { Text } from '@ui/text/Text';
import type { CourseCompletion } from './courseProgress';
import { getCourseTitle, getLevelColor, getSpecializationConfig } from './courseTexts';

/**
 * The header of the course page uses it too, so a specialization has the same label and colour in
 * both places.
 */
export function SpecializationLabel({ id }: { id: string }) {
  const { label, color } = getSpecializationConfig(id);
  return (
    <span style={{ display: 'flex', alignItems: 'center', gap: 6 }}>
      <span style={{ width: 8, height: 8, borderRadius: 4, background: color }} />
      <Text noMargin size="body-small">
        {label}
      </Text>
    </span>
  );
}

interface CourseCardProps {
  course: Course;
  /**
   * While it is undefined, the card has no price tag.
   */
  listing: ProductListingData | undefined;
  /** Null until it is known. */
  completion: CourseCompletion | null;
  /** The price isn't asked, because the course comes with a bundle. */
  discountedPrice?: boolean;
  disabled?: boolean;
  onClick: () => void;
}

export function CourseCard({
  course,
  listing,
  completion,
  discountedPrice,
  disabled,
  onClick,
}: CourseCardProps) {
  // Until the completion is known, the card counts 0 of the chapters that the course is meant to
  // have. Afterwards the numbers come from the completion: 3 of 8 chapters fill 37.5 percent of
  // the bar. The divisor is at least 1, as 0 of 0 would give NaN.
  const { completedChapters = 0, chapters = course.chaptersTargetCount } = completion ?? {};
  // The mark for new courses goes by the clock at the time of rendering, with newUntil in
  // milliseconds. A course without that date counts as long past and gets no mark. The price tag
  // shows a course as owned when it isn't locked.
  return (
    <CardWidget size="large" disabled={disabled} onClick={onClick}>
      <div style={{ position: 'relative' }}>
        <CardPicture src={selectLocalizedText(i18n, course.imageUrlByLocale)} />
        {(course.newUntil ?? 0) > Date.now() && (
          <span style={{ position: 'absolute', top: 8, left: 8 }}>
            <Chip size="small" color="success" label={t('New')} />
          </span>
        )}
      </div>
      <div style={{ display: 'flex', flexDirection: 'column', flex: 1, gap: 6, padding: '8px 16px 12px' }}>
        <SpecializationLabel id={course.specializationId} />
        <span style={{ display: 'flex', alignItems: 'center', gap: 6 }}>
          <CompletionProgressBar value={(completedChapters / Math.max(1, chapters)) * 100} />
          {`${completedChapters}/${chapters}`}
        </span>
        <Text size="sub-title" noMargin>
          {getCourseTitle(course)}
        </Text>
        <Text color="secondary" noMargin style={{ flex: 1 }}>
          {selectLocalizedText(i18n, course.shortDescriptionByLocale)}
        </Text>
        <span style={{ display: 'flex', alignItems: 'center', justifyContent: 'space-between', gap: 8 }}>
          <Chip
            size="small"
            variant="outlined"
            label={selectLocalizedText(i18n, course.levelByLocale)}
            style={{ borderColor: getLevelColor(course) }}
          />
          {listing && (
            <PriceTag
              productListingData={listing}
              usageType={defaultUsageType}
              owned={!course.isLocked}
              discountedPrice={discountedPrice}
            />
          )}
        </span>
      </div>
    </CardWidget>
  );
}
