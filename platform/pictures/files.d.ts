declare module '*.png' {
  const file: import('./types').PictureFile;
  export default file;
}

declare module '*.svg' {
  const file: import('./types').PictureFile;
  export default file;
}
