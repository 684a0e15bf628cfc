import { type Build, type BuildChoice, type BuildOrder, buildApi, startBuild } from '@editor/services/build';
import type { Session } from '@editor/services/makeServiceClient';
import { t } from '@foundation/i18n';
import { extractWebApiError } from '@foundation/services/WebApiError';
import { setBuildClock } from './buildClock';

/**
 * Orders a build, once. When the answer is lost, the service may have begun it all the same, and taken the user's
 * credits: the build is then looked for, and never ordered again.
 */
export async function orderBuild(session: Session, choice: BuildChoice, order: BuildOrder): Promise<Build> {
  const build = await orderOnce(session, choice, order);
  setBuildClock(build);
  return build;
}

async function orderOnce(session: Session, choice: BuildChoice, order: BuildOrder): Promise<Build> {
  const listBuilds = () => buildApi('GET /build', { query: { gameId: order.gameId }, session });
  const earlierIds = new Set((await listBuilds()).map(({ id }) => id));
  try {
    return await startBuild(session, choice, order);
  } catch (cause) {
    // Browsers may repeat a request whose connection ended, and the service refuses the second: that hides a success.
    const builds = await listBuilds().catch(() => null);
    const ordered = builds?.find(({ id, type }) => type === choice.type && !earlierIds.has(id));
    if (ordered) return ordered;
    const refusal = extractWebApiError(cause);
    if (refusal?.status === 403)
      throw new Error(t('The build service refused: you may have no builds or credits left.'), { cause });
    if (refusal && refusal.status < 500) throw cause;
    // The service may still be at it.
    throw new Error(
      t(
        'The connection was interrupted. The build may have started: look at your exports before you try again.',
      ),
      { cause },
    );
  }
}
