import type { User } from '@supabase/supabase-js';
import { useEffect, useState } from 'react';
import { supabase } from '@app/lib/supabase';
import { recordErrorOnce } from '@app/utils/logs';

/** The signed-in user as the accounts know them: their address and the ways in which they sign in. */
export function useSupabaseUser(): User | null {
  const [user, setUser] = useState<User | null>(null);
  useEffect(() => {
    let isOver = false;
    let stop = () => {};
    const follow = async () => {
      const { auth } = await supabase();
      if (isOver) return;
      // The first event brings whoever is signed in already.
      const { data } = auth.onAuthStateChange((_, session) => setUser(session?.user ?? null));
      stop = () => data.subscription.unsubscribe();
    };
    follow().catch(recordErrorOnce);
    return () => {
      isOver = true;
      stop();
    };
  }, []);
  return user;
}
