import { storage } from '../storage/index.web';
import type { KeyValueStore } from '../storage/types';

/** Browsers have no secure store, so the web build keeps tokens in web storage. The phone build never contains this file. */
export const secureStorage: KeyValueStore = storage;
