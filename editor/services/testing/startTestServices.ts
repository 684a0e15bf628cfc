import { ProductConfig } from '@foundation/ProductConfig';
import { afterAll } from 'vitest';
import { type LocalServices, startServices } from '../../../services/startServices';

/** Starts the online services for all tests of a file. The code under test runs in the same process, and finds them. */
export async function startTestServices(): Promise<LocalServices> {
  const services = await startServices();
  ProductConfig.servicesUrl = services.url;
  afterAll(() => services.close());
  return services;
}
