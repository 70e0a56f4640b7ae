console.log('host/jobs/job_worker.ts');
