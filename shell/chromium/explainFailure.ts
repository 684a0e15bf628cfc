interface Failure {
  program: string;
  profile: string;
  /** The end of what the browser has printed. */
  complaints: string;
  /** It was running, and has not answered. */
  isSilent: boolean;
}

const chooseAnother = 'Or set KELVARO_BROWSER to the path of another Chromium, Chrome or Edge.';

/** Says what the user can do about a browser that doesn't work. */
export function explainFailure({ program, profile, complaints, isSilent }: Failure): string {
  if (/profile appears to be in use/i.test(complaints))
    return `${program} says that another computer uses its profile. If none does, remove ${profile}/SingletonLock and start again.`;
  if (/no usable sandbox|sandbox_host_linux|setuid sandbox/i.test(complaints))
    return `${program} can't use its sandbox here. Allow it to, or set KELVARO_NO_SANDBOX=1 to do without. ${chooseAnother}`;
  if (isSilent)
    return `${program} has started, but does not answer. A policy of this computer may forbid remote debugging: allow it. ${chooseAnother}`;
  return `${program} could not be started. ${complaints}\n${chooseAnother}`;
}
