import * as SecureStore from 'expo-secure-store';
import type { KeyValueStore } from '../storage/types';

/** Where tokens live: encrypted by the phone, never part of a backup. */
export const secureStorage: KeyValueStore = {
  getItem: (key) => SecureStore.getItemAsync(key),
  setItem: (key, value) => SecureStore.setItemAsync(key, value),
  removeItem: (key) => SecureStore.deleteItemAsync(key),
};
