/** Signs users in and out. While the online services are off nobody is ever signed in. */
export class Authentication {
  /** The hosted service's handle: an inert one. */
  readonly auth = { currentUser: null };

  /** Nobody can sign in, so no provider is ever asked. */
  setLoginProvider(_provider: object): void {}

  async waitForInitialAuthCheck(): Promise<void> {}
}
