import { Redirect } from 'expo-router';

/** A damaged or outdated link leads to the start, which knows where this student belongs. */
export default function NotFound() {
  return <Redirect href="/" />;
}
