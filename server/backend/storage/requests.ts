// Requests under /storage/v1/: files in buckets, in the forms that the hosted service's public client speaks.
import { TokenRefused, callerOf, type AccessTokens } from '../caller.ts';
import type { Database, Transaction } from '../database.ts';
import type { Files } from './files.ts';
import { Refusal, refusalOf } from './refusal.ts';
import { checkUpload, readUpload, type Bucket } from './upload.ts';

interface Parts {
  database: Database;
  files: Files;
  tokens: AccessTokens;
  key: string;
}

/**
 * A row of storage.objects. The bytes lie in `files` under `version`, not under the name, so
 * replacing an object means new bytes under a new version. A query returns only the columns it
 * names: after `returning id`, the other fields are undefined despite this type.
 */
interface StoredObject {
  id: string;
  version: string;
  metadata: { mimetype: string; size: number; cacheControl: string };
}

export function answerStorage({ database, files, tokens, key }: Parts) {
  const readPublic = async (bucketId: string, name: string): Promise<Response> => {
    // No caller is known here, so the bucket's `public` flag alone decides. A private bucket gives
    // undefined, and so the same 404 as a name that doesn't exist.
    const found = await database.transaction(async (transaction) => {
      const bucket = await findBucket(transaction, bucketId);
      return bucket.public ? findObject(transaction, bucketId, name) : undefined;
    });
    if (!found) throw new Refusal(404, 'not_found', 'Object not found');
    const { mimetype, cacheControl } = found.metadata;
    return new Response(await files.read(found.version), {
      headers: { 'content-type': mimetype, 'cache-control': cacheControl },
    });
  };

  const upload = async (request: Request, bucketId: string, name: string): Promise<Response> => {
    const caller = callerOf(request, key, tokens);
    if (caller.role === 'anon') throw new Refusal(403, 'Unauthorized', 'Only users may store files');
    checkName(name);
    // Looked up before the body is read, so an unknown bucket is refused without taking in the
    // file.
    const bucket = await database.transaction((transaction) => findBucket(transaction, bucketId));
    const sent = await readUpload(request);
    const type = checkUpload(bucket, sent.bytes);
    // The bytes are stored before the row, so no row can point to a file that is still to be
    // written. If the insert fails, as for a taken name without `x-upsert`, the catch below
    // removes them again.
    const version = await files.add(sent.bytes);
    try {
      const { id, former } = await database.as(caller, async (transaction) => {
        const mayReplace = request.headers.get('x-upsert') === 'true';
        // Must run before the upsert, which overwrites the only record of the old version. Without
        // it the old bytes could not be found for removal.
        const former = mayReplace ? await findObject(transaction, bucketId, name) : undefined;
        const { rows } = await transaction.query<StoredObject>(
          `insert into storage.objects (bucket_id, name, owner_id, version, metadata) values ($1, $2, auth.uid(), $3, $4)
           ${mayReplace ? 'on conflict (bucket_id, name) do update set version = $3, metadata = $4, updated_at = now()' : ''}
           returning id`,
          [
            bucketId,
            name,
            version,
            { mimetype: type, size: sent.bytes.length, cacheControl: sent.cacheControl },
          ],
        );
        return { id: rows[0]!.id, former };
      });
      // Waits until the transaction is through: if it had been rolled back, the old row would
      // still need these bytes.
      if (former) await files.remove(former.version);
      return Response.json({ Id: id, Key: `${bucketId}/${name}` });
    } catch (error) {
      await files.remove(version);
      throw error;
    }
  };

  const remove = async (request: Request, bucketId: string): Promise<Response> => {
    const caller = callerOf(request, key, tokens);
    // A body that is no JSON, or is a plain `null`, ends as undefined here and is refused below
    // with 400. An empty list passes, deletes nothing and is answered with `[]`.
    const names: unknown = (await request.json().catch(() => null))?.prefixes;
    const areTexts = Array.isArray(names) && names.every((name) => typeof name === 'string');
    if (!areTexts) throw new Refusal(400, 'InvalidRequest', 'prefixes must be a list of texts');
    // Compares whole names, despite the field's name: `a/b` doesn't delete `a/b/c.jpg`. Names
    // without a row are left out of the answer and cause no error.
    const { rows } = await database.as(caller, (transaction) =>
      transaction.query<StoredObject>(
        'delete from storage.objects where bucket_id = $1 and name = any($2::text[]) returning *',
        [bucketId, names],
      ),
    );
    await Promise.all(rows.map(({ version }) => files.remove(version)));
    return Response.json(rows);
  };

  return async (request: Request, path: string): Promise<Response> => {
    // `object/public/cards/a/b.jpg` gives the bucket `cards` and the name `a/b.jpg`;
    // `object/cards` gives an empty name, which only DELETE accepts. A path that doesn't match
    // leaves all parts empty and ends at the 404 below.
    const [, isPublic, bucket = '', name = ''] = /^object\/(public\/)?([^/]+)(?:\/(.+))?$/s.exec(path) ?? [];
    try {
      // The `await` in these returns matters: without it, a rejected promise would leave the
      // function past the catch.
      if (request.method === 'GET' && isPublic) return await readPublic(bucket, name);
      if (request.method === 'POST' && !isPublic && name) return await upload(request, bucket, name);
      if (request.method === 'DELETE' && !isPublic && !name) return await remove(request, bucket);
      throw new Refusal(404, 'not_found', 'Route not found');
    } catch (error) {
      const isEnded = error instanceof TokenRefused && error.reason === 'ended';
      const refusal =
        error instanceof TokenRefused
          ? new Refusal(isEnded ? 401 : 403, 'Unauthorized', error.message)
          : refusalOf(error);
      if (!refusal) throw error;
      const { status, error: name, message } = refusal;
      // The HTTP status is 400 for every refusal but an ended session; the real one stands in the
      // body. A missing object is thus answered with 400 and `statusCode: "404"`.
      return Response.json(
        { statusCode: String(status), error: name, message },
        { status: isEnded ? 401 : 400 },
      );
    }
  };
}

async function findBucket(transaction: Transaction, id: string): Promise<Bucket> {
  const { rows } = await transaction.query<Bucket>('select * from storage.buckets where id = $1', [id]);
  if (!rows[0]) throw new Refusal(404, 'Bucket not found', 'Bucket not found');
  return rows[0];
}

async function findObject(transaction: Transaction, bucket: string, name: string) {
  const { rows } = await transaction.query<StoredObject>(
    'select * from storage.objects where bucket_id = $1 and name = $2',
    [bucket, name],
  );
  return rows[0];
}

/**
 * Refuses names with `.` or `..` in their path (path traversal): the policies check only the first folder, which such a
 * name could leave again.
 */
function checkName(name: string) {
  // Each part needs at least one character, so `a//b` and a slash at the end are refused too. `\w`
  // covers only ASCII, so `é` is refused, while `.a` passes.
  const isPlain = name
    .split('/')
    .every((part) => /^[\w !&$@=;:+,?.'()*-]+$/.test(part) && !/^\.+$/.test(part));
  if (!isPlain || name.length > 1024) throw new Refusal(400, 'InvalidKey', `Invalid key: ${name}`);
}
