/*
 * Starts the app and doesn't wait for what start returns.
 */
import { start } from './start/start';

void start();
