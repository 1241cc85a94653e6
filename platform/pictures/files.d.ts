declare module '*.png' {
  const file: import('./types').PictureFile;
  export default file;
}
