/** How long after the start each online catalogue is first fetched, so that they don't slow the start down. */
export const announcementsFetchDelay = 1000;
export const inAppTutorialsFetchDelay = 1000;
export const courseChaptersFetchDelay = 3000;
export const aiSettingsFetchDelay = 4000;
export const gameTemplatesFetchDelay = 5000;
export const bundlesFetchDelay = 5000;
export const examplesFetchDelay = 5000;
export const extensionsFetchDelay = 5000;
export const behaviorsFetchDelay = 5000;
export const customObjectsFetchDelay = 5000;
export const productLicensesFetchDelay = 8000;
export const creditPackagesFetchDelay = 8000;
export const marketingPlansFetchDelay = 8000;
export const firstUpdateCheckDelay = 10_000;
export const updateCheckInterval = 3_600_000;
