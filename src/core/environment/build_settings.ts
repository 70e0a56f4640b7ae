declare global {
  interface ImportMetaEnv {
    readonly ORVY_AUDIENCE_SERVER?: string;
    readonly ORVY_BACKEND?: string;
    readonly ORVY_CATALOGUE_ADDON?: string;
    readonly ORVY_CRASH_REPORT_ENDPOINT?: string;
    readonly ORVY_DISTRIBUTION?: string;
    readonly ORVY_RELEASE_CHANNEL?: string;
    readonly ORVY_SITE?: string;
    readonly ORVY_STREMIO_ACCOUNTS?: string;
    readonly ORVY_TRACES_SAMPLE_RATE?: string;
  }
  interface ImportMeta {
    readonly env: ImportMetaEnv;
  }
}

/** What is fixed when the app is built, taken from the environment variables of these names. */
export const buildSettings = {
  /** The address of the server that measures the audience. */
  audienceServer: import.meta.env.ORVY_AUDIENCE_SERVER ?? '',
  /** The backend's address without a slash at its end. */
  backend: import.meta.env.ORVY_BACKEND ?? '',
  /**
   * The public addon whose numbering of episodes other addons follow, without a slash at its end.
   * Without it they are asked for the numbers that the app shows.
   */
  catalogueAddon: import.meta.env.ORVY_CATALOGUE_ADDON ?? '',
  crashReportEndpoint: import.meta.env.ORVY_CRASH_REPORT_ENDPOINT ?? '',
  distribution: import.meta.env.ORVY_DISTRIBUTION ?? 'private',
  releaseChannel: import.meta.env.ORVY_RELEASE_CHANNEL ?? 'stable',
  /** The maker's web site, without a slash at its end. Without it no page leads there. */
  site: import.meta.env.ORVY_SITE ?? '',
  /** Stremio's account service, without a slash at its end. Without it no addons are imported. */
  stremioAccountService: import.meta.env.ORVY_STREMIO_ACCOUNTS ?? '',
  tracesSampleRate: import.meta.env.ORVY_TRACES_SAMPLE_RATE ?? '0.25',
};
