/** The domains of the engine maker's online services, and of the service that usage is reported to. */
export const serviceDomains = {
  main: 'varnoth.example',
  resources: 'varnoth-resources.example',
  games: 'varnoth-games.example',
  usageAnalytics: 'usage-analytics.example',
};
