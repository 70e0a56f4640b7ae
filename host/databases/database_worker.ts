console.log('host/databases/database_worker.ts');
