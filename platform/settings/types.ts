/** What a build is told from outside. See the README for the names of the environment variables. */
export interface BuildSettings {
  /** The backend's address without a trailing slash. */
  apiUrl: string;
  /** The sign-in service's address without a trailing slash. */
  authUrl: string;
  /** The key that the sign-in service hands to apps. It is public by design. */
  authKey: string;
  termsEn: string;
  termsIt: string;
  privacyEn: string;
  privacyIt: string;
  /** Where feedback and support mails go. */
  supportEmail: string;
  /** Where students ask what became of their data. */
  privacyEmail: string;
  /** The page that tells schools how to allow the app for Google Classroom. */
  schools: string;
  /** Where the stills of videos come from; the video's id and a file name are appended. */
  videoStills: string;
  /** Where pictures of the free media archive have their pages: credits name it by that. */
  commons: string;
  /** "release", "beta" or "development". */
  variant: string;
}
