import type { Build } from '@editor/services/build';

/** How far the clock of the build service is ahead of this computer's, in milliseconds. Known once a build was ordered. */
let lead = 0;

/** Takes the time from a build that the service has just begun. */
export function setBuildClock({ createdAt }: Build): void {
  if (createdAt !== undefined) lead = createdAt - Date.now();
}

/** Now, as builds are dated. The clock of this computer may be wrong by hours. */
export const getBuildClock = (): number => Date.now() + lead;
