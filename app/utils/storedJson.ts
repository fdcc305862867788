import { keyValueStore } from '@platform/keyValue';
import { INVALID, type Schema } from './validation';

/**
 * The JSON value that the device has stored under the key. Null when there is none, or none that the schema accepts, as
 * another version of the app may have left. A large text that is still being loaded counts as absent too.
 */
export function readStoredJson<Value>(
  key: string,
  schema: Schema<Value>,
  store: Pick<ReturnType<typeof keyValueStore>, 'getText'> = keyValueStore(),
): Value | null {
  try {
    const value = schema(JSON.parse(store.getText(key) || 'null'));
    return value === INVALID ? null : value;
  } catch {
    return null;
  }
}
